#pragma once

#include <functional>
#include <memory>
#include <string>

#include "model/ports/port.h"

namespace quav {

class InventoryEntity;
class Mailbox;

// Menus, popups and the display of what the player has.
class InterfacePort : public Port<InterfacePort> {
 public:
  using Dismissed = std::function<void()>;

  // A text or the key of one. False when nobody can see it, and so nobody will dismiss it.
  virtual bool DisplayNotification(const std::string& /*text*/, const Dismissed& /*dismissed*/ = {}) {
    return false;
  }
  virtual void QueueMenu(const std::string& /*name*/) {}    // once no other menu is open
  virtual void showInFront(const std::string& /*menu*/) {}  // of all others, at once
  virtual void closeAllMenus() {}
  // The account plays on another device too: shall that one be signed out? False when nobody can be asked.
  virtual bool askToKickOtherDevice(const std::function<void(bool kick)>& /*answered*/) { return false; }
  virtual void showOfferWallRewards(const std::shared_ptr<Mailbox>& /*rewards*/) {}
  virtual bool hasStorePage() const { return false; }
  virtual void openStorePage() {}  // where a newer version of the game is

  virtual void showGained(const InventoryEntity& /*item*/) {}
  virtual void showRemoved(const InventoryEntity& /*item*/) {}
};

}  // namespace quav
