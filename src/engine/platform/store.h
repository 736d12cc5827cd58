#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/platform/service_desk.h"

namespace quav {

class Clock;
class SecureStore;

enum class PurchaseFailure {
  unavailable,
  alreadyPending,
  productUnavailable,
  signatureInvalid,
  cancelled,
  declined,
  duplicate,
  unknown
};

constexpr auto enumNames(PurchaseFailure) {
  return std::array{"unavailable", "alreadyPending", "productUnavailable", "signatureInvalid",
                    "cancelled",   "declined",       "duplicate",          "unknown"};
}

struct Product {
  std::string id;
  int type = 0;  // as the game's catalogue numbers them
  std::string storeId{}, title{}, description{};
  double price = 0.99;
  std::string currency = "USD", priceText = "$0.99";
  bool isAvailable = true;
  std::string receipt{};  // of a purchase that is not confirmed yet
  std::string payload{};  // what `buy` was given for it
};

// Sells for real money on a phone; here every purchase succeeds and costs nothing, unless a script says
// otherwise. A purchase is told again each time the store opens, until it is confirmed.
class Store {
 public:
  struct Outcome {
    std::optional<PurchaseFailure> failure{};
    bool afterRestart = false;  // bought, but only told when the store opens again
  };

  Store(ServiceDesk&, SecureStore&, const Clock&);

  // Ends in `onOpened` or `onOpenFailed`. Until then nothing is on sale.
  void open(std::vector<Product> products);
  bool isOpen() const { return isOpen_; }
  const std::vector<Product>& products() const { return products_; }
  const Product* find(std::string_view id) const;

  // Ends in `onBought` or `onFailed`. The payload becomes part of the receipt.
  void buy(const std::string& id, const std::string& payload = "");
  // The goods were given: the purchase is over.
  void confirm(const std::string& id);

  // Where nothing costs money, everybody would soon have everything. So purchases can be paid for by waiting
  // instead: each dollar takes a day, of which the first is a present.
  bool takesPatience = false;
  std::int64_t millisToWait(const Product& product) const;  // 0 when it can be bought

  Event<> onOpened;
  Event<const std::string&> onOpenFailed;  // why
  Event<const Product&> onBought;          // with its receipt
  Event<const Product&, PurchaseFailure> onFailed;

  Script<Outcome> purchases;
  Script<std::string> openings;  // why it fails; empty when it doesn't
  // A purchase that nobody started here, such as one from another device.
  void deliver(const std::string& id, Delivery delivery = {});

 private:
  std::string takeMoney(const std::string& id, const std::string& payload);
  void tellBought(Product product, Delivery delivery);
  void keepReceipts();
  void setWaitingSince(std::int64_t millis);

  ServiceDesk& desk_;
  SecureStore& secrets_;
  const Clock& clock_;
  std::vector<Product> products_;
  std::map<std::string, std::string> receipts_;  // unconfirmed, by product
  std::int64_t waitingSince_ = 0;  // so much patience the player has left to spend; 0 before the first visit
  int sold_ = 0;
  bool isOpen_ = false;
};

}  // namespace quav
