#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "json/json_object.h"

namespace quav {

struct GameMakePurchase;
struct GameVerifyPurchase;

// What must not be forgotten about purchases, whenever the program ends: the receipts that the game server
// has not answered for yet, and how it ended with the others. Every change is on the device when the call
// returns.
class ReceiptBook {
 public:
  enum class Reason { Success, Empty, Invalid, AlreadyRewarded };

  ReceiptBook();  // reads what there is

  const std::vector<std::shared_ptr<GameVerifyPurchase>>& pending() const { return pending_; }
  const GameVerifyPurchase* findPending(const std::string& receipt) const;
  std::optional<Reason> ending(const std::string& receipt) const;  // none while it has not ended

  void add(const std::string& receipt, const std::shared_ptr<GameMakePurchase>& purchase);
  void close(const std::string& receipt, Reason reason);

  // The newest purchase. The store may tell of it only after a restart.
  const std::shared_ptr<GameMakePurchase>& last() const { return last_; }
  void setLast(std::shared_ptr<GameMakePurchase> purchase);

 private:
  bool load(const JsonObject& json);
  void addFormer(const JsonObject& record);
  void save() const;

  std::vector<std::shared_ptr<GameVerifyPurchase>> pending_;
  std::map<std::string, std::vector<Reason>> closed_;  // each time that it ended
  std::shared_ptr<GameMakePurchase> last_;
};
constexpr auto enumNames(ReceiptBook::Reason) {
  return std::array{"Success", "Empty", "Invalid", "AlreadyRewarded"};
}

}  // namespace quav
