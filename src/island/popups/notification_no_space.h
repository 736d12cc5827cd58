#pragma once

#include "ui/popups/notification_script.h"

namespace quav {

// The vault is full. The player can go on with the structure that holds what does not fit, or see to the
// vault.
class NotificationNoSpace final : public NotificationScript {
 public:
  static void describe(TypeBuilder<NotificationNoSpace>& type);

  // Tells it about a structure; the text says more when the vault cannot grow.
  static void DisplayVaultFull(SceneObject& structure);

  void SelectTarget();
  void UpgradeVault();

 private:
  void leave();
};

}  // namespace quav
