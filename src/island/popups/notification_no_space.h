#pragma once

#include <string>

#include "ui/popups/notification_script.h"

namespace quav {

// The vault is full. The player can go on with the structure that holds what does not fit, or see to the
// vault.
class NotificationNoSpace final : public NotificationScript {
 public:
  static void describe(TypeBuilder<NotificationNoSpace>& type);

  static void DisplayVaultFull(SceneObject& structure);  // whose things find no room
  // With its sound, for whoever says it in another way. It says more when the vault cannot grow.
  static std::string SoundVaultFull();

  void SelectTarget();
  void UpgradeVault();

 private:
  void leave();
};

}  // namespace quav
