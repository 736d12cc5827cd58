#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "client/ports/port.h"

namespace quav {

class InventoryEntity;
class Mail;
struct GameMakePurchase;

// Purchases for real money.
class StorePort : public Port<StorePort> {
 public:
  // What a purchase yields; none when the store has no such thing.
  virtual std::shared_ptr<InventoryEntity> goodsOf(const std::string& /*purchaseId*/) { return nullptr; }
  // The other way round: the first thing in the store that yields the item; empty when there is none.
  virtual std::string productOf(std::int32_t /*itemId*/) { return {}; }
  virtual void Purchase(const std::shared_ptr<GameMakePurchase>& /*purchase*/) {}

  // The server has looked at a receipt. What was bought comes as mail, each with a call of its own; without
  // any there is one call with none.
  virtual void onSuccessfulPurchase(const std::string& /*receipt*/, const Mail* /*mail*/,
                                    bool /*deleteReceipt*/) {}
  virtual void onFailedPurchase(const std::string& /*receipt*/, const std::string& /*message*/,
                                bool /*deleteReceipt*/) {}
  virtual void collectIAP() {}  // what the server has sent as mail for purchases that it verified
};

}  // namespace quav
