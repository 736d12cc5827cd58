#pragma once

#include <memory>
#include <string>
#include <vector>

#include "model/ports/port.h"

namespace quav {

class Mail;
struct GameMakePurchase;

// Purchases for real money.
class StorePort : public Port<StorePort> {
 public:
  virtual void update() {}  // in each frame in which the game can talk to its server
  virtual void Purchase(const std::shared_ptr<GameMakePurchase>& /*purchase*/) {}

  // The server has looked at a receipt. What was bought is in the player's mailbox.
  virtual void onSuccessfulPurchase(const std::string& /*receipt*/, const std::vector<Mail>& /*mail*/) {}
  virtual void onFailedPurchase(const std::string& /*receipt*/, const std::string& /*message*/,
                                bool /*deleteReceipt*/) {}
};

}  // namespace quav
