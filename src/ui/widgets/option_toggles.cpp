#include "ui/widgets/option_toggles.h"

#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/engine.h"
#include "engine/platform/links.h"
#include "engine/platform/notifications.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/toggle.h"
#include "localization/vyk_localization.h"

namespace quav {
namespace {

PlayerOptions& options() { return GameServerState::Instance().local->playerOptions; }

}  // namespace

// --- OptionToggle

void OptionToggle::describe(TypeBuilder<OptionToggle>& type) {
  type.base<Component>();
  type.fields<&OptionToggle::toggle_>();
}

void OptionToggle::Init(bool ticked) {
  if (!toggle_) toggle_ = object().getInChildren<Toggle>();
  if (toggle_) toggle_->setValueSilently(ticked);
}

void OptionToggle::OnStarted() {
  if (!toggle_) toggle_ = object().getInChildren<Toggle>();
  if (toggle_) toggle_->changed.subscribe(this, [this](bool ticked) { OnValueChange(ticked); });
}

// --- each of them

void OptionsMuteAmbiance::OnValueChange(bool ticked) { options().SetMuteAmbience(ticked); }

void OptionsPushNotifications::OnValueChange(bool ticked) {
  options().SetPushNotificationsEnabled(ticked);
  Notifications& notifications = engine().platform().notifications();
  ticked ? notifications.registerRemote() : notifications.unregisterRemote();
}

void OptionsRemoveObstacleConfirm::OnStarted() {
  Init(options().removeObstacleConfirmation);
  OptionToggle::OnStarted();
}
void OptionsRemoveObstacleConfirm::OnValueChange(bool ticked) {
  options().SetRemoveObstacleConfirmation(ticked);
}

void NotificationPrefToggle::describe(TypeBuilder<NotificationPrefToggle>& type) {
  type.base<OptionToggle>();
  type.fields<&NotificationPrefToggle::label_>();
}
void NotificationPrefToggle::Init(const std::string& key, bool enabled) {
  notificationKey_ = key;
  OptionToggle::Init(enabled);
  if (label_) label_->setText(VykLocalization::getString("LABEL_NOTIFICATION_PREF_" + key));
}
void NotificationPrefToggle::OnValueChange(bool ticked) { options().SetPref(notificationKey_, ticked); }

// --- PrivacyPolicyButton

void PrivacyPolicyButton::describe(TypeBuilder<PrivacyPolicyButton>& type) {
  type.base<Component>();
  type.fields<&PrivacyPolicyButton::privacyPolicyRefId_>();
  type.operation("ViewPrivacyPolicy", &PrivacyPolicyButton::ViewPrivacyPolicy);
}

void PrivacyPolicyButton::ViewPrivacyPolicy() {
  const std::string address = VykLocalization::getString(privacyPolicyRefId_);
  if (address.starts_with("https://") || address.starts_with("http://"))
    engine().platform().links().open(address);
}

}  // namespace quav
