#include "ui/widgets/option_toggles.h"

#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "localization/vyk_localization.h"
#include "media/midi/midi_manager.h"
#include "ui/core/ui_manager.h"

namespace quav {

// --- OptionToggle

void OptionToggle::describe(TypeBuilder<OptionToggle>& type) {
  type.base<Component>();
  type.fields<&OptionToggle::toggle_>();
}

void OptionToggle::OnStarted() {
  if (!toggle_) toggle_ = object().getInChildren<Toggle>();
  if (!toggle_) return;
  toggle_->setValueSilently(isSet());
  toggle_->changed.subscribe(this, [this](bool ticked) { OnValueChange(ticked); });
}

// --- OptionsMuteMusic

void OptionsMuteMusic::describe(TypeBuilder<OptionsMuteMusic>& type) {
  type.base<Component>();
  type.fields<&OptionsMuteMusic::off_>();
}

void OptionsMuteMusic::OnStarted() {
  auto& slider = object().require<Slider>();
  slider.setValue(MidiManager::Volume());
  if (off_) off_->setActive(slider.value() == 0);
  slider.changed.subscribe(this, [this](float value) {
    if (off_) off_->setActive(value == 0);
    MidiManager::Instance()->SetVolume(value);
  });
}

// --- each of them

bool OptionsMuteAmbiance::isSet() const { return playerOptions().muteAmbience; }
void OptionsMuteAmbiance::OnValueChange(bool ticked) { playerOptions().SetMuteAmbience(ticked); }

bool OptionsPushNotifications::isSet() const { return playerOptions().pushNotificationsEnabled; }
void OptionsPushNotifications::OnValueChange(bool ticked) {
  playerOptions().SetPushNotificationsEnabled(ticked);
}

bool OptionsRemoveObstacleConfirm::isSet() const { return playerOptions().removeObstacleConfirmation; }
void OptionsRemoveObstacleConfirm::OnValueChange(bool ticked) {
  playerOptions().SetRemoveObstacleConfirmation(ticked);
}

void NotificationPrefToggle::describe(TypeBuilder<NotificationPrefToggle>& type) {
  type.base<OptionToggle>();
  type.fields<&NotificationPrefToggle::label_>();
}
void NotificationPrefToggle::Init(const std::string& key) {
  notificationKey_ = key;
  if (label_) label_->setText(VykLocalization::getString("LABEL_NOTIFICATION_PREF_" + key));
}
bool NotificationPrefToggle::isSet() const { return playerOptions().GetPref(notificationKey_); }
void NotificationPrefToggle::OnValueChange(bool ticked) { playerOptions().SetPref(notificationKey_, ticked); }

// --- PrivacyPolicyButton

void PrivacyPolicyButton::describe(TypeBuilder<PrivacyPolicyButton>& type) {
  type.base<Component>();
  type.fields<&PrivacyPolicyButton::privacyPolicyRefId_>();
  type.operation("ViewPrivacyPolicy", &PrivacyPolicyButton::ViewPrivacyPolicy);
}

void PrivacyPolicyButton::ViewPrivacyPolicy() {
  const std::string policy = VykLocalization::getString(privacyPolicyRefId_);
  if (policy.starts_with("https://")) {
    engine().platform().links().open(policy);
  } else {
    UIManager::Instance()->DisplayNotification(policy);
  }
}

}  // namespace quav
