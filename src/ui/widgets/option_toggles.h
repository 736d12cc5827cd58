#pragma once

#include <string>

#include "engine/scene/component.h"

namespace quav {

class Label;
class Toggle;

// A tick box for something that the player sets on this device. It starts as that is set.
class OptionToggle : public Component {
 public:
  static void describe(TypeBuilder<OptionToggle>& type);
  void OnStarted() override;

 protected:
  virtual bool isSet() const = 0;
  virtual void OnValueChange(bool ticked) = 0;

 private:
  Ref<Toggle> toggle_;  // the one beside it unless content names another
};

// How loud music is. At the lower end of the slider beside it, it is muted.
class OptionsMuteMusic final : public Component {
 public:
  static void describe(TypeBuilder<OptionsMuteMusic>& type);
  void OnStarted() override;

 private:
  Ref<SceneObject> off_;  // says so while it is muted
};

// No sounds but music.
class OptionsMuteAmbiance final : public OptionToggle {
 public:
  static void describe(TypeBuilder<OptionsMuteAmbiance>& type) { type.base<OptionToggle>(); }

 private:
  bool isSet() const override;
  void OnValueChange(bool ticked) override;
};

class OptionsPushNotifications final : public OptionToggle {
 public:
  static void describe(TypeBuilder<OptionsPushNotifications>& type) { type.base<OptionToggle>(); }

 private:
  bool isSet() const override;
  void OnValueChange(bool ticked) override;
};

// Whether the game asks before it removes an obstacle.
class OptionsRemoveObstacleConfirm final : public OptionToggle {
 public:
  static void describe(TypeBuilder<OptionsRemoveObstacleConfirm>& type) { type.base<OptionToggle>(); }

 private:
  bool isSet() const override;
  void OnValueChange(bool ticked) override;
};

// One of the kinds of notification.
class NotificationPrefToggle final : public OptionToggle {
 public:
  static void describe(TypeBuilder<NotificationPrefToggle>& type);
  void Init(const std::string& key);

 private:
  bool isSet() const override;
  void OnValueChange(bool ticked) override;

  Ref<Label> label_;
  std::string notificationKey_;
};

// Tells the privacy policy. The text of that key is the policy, or the address of the page that has it.
class PrivacyPolicyButton final : public Component {
 public:
  static void describe(TypeBuilder<PrivacyPolicyButton>& type);
  void ViewPrivacyPolicy();

 private:
  std::string privacyPolicyRefId_;
};

}  // namespace quav
