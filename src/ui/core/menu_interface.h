#pragma once

#include <string>

#include "model/ports/interface_port.h"

namespace quav {

// Lets the game itself speak to the player, through whatever menu manager stands in the scene.
class MenuInterface final : public InterfacePort {
 public:
  bool DisplayNotification(const std::string& text, const Dismissed& dismissed) override;
  void QueueMenu(const std::string& name) override;
  void showInFront(const std::string& menu) override;
  void closeAllMenus() override;
  bool askToKickOtherDevice(const std::function<void(bool kick)>& answered) override;
  bool hasStorePage() const override;
  void openStorePage() override;
  void showOfferWallRewards(const std::shared_ptr<Mailbox>& rewards) override;
  void showGained(const InventoryEntity& item) override;
  void showRemoved(const InventoryEntity& item) override;
};

}  // namespace quav
