#pragma once

#include <memory>

#include "client/ports/port.h"

namespace quav {

class ServerCommand;

// Purchases for real money.
class StorePort : public Port<StorePort> {
 public:
  virtual void Purchase(const std::shared_ptr<ServerCommand>& /*makePurchase*/) {}
  virtual void collectIAP() {}  // what the server has sent as mail for purchases that it verified
};

}  // namespace quav
