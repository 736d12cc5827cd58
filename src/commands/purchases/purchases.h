#pragma once

#include <optional>

#include "model/game/server_command.h"
#include "model/rules/mail/mail.h"

namespace quav {

// A purchase for real money: the player begins it, the store takes the money and gives a receipt, and the
// server looks at that and sends what was bought.

// In the next frame the store goes on with it.
struct GameMakePurchase : Command<502, "make_purchase", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(userId, purchaseId, deepLinked); }
  void ownKeys(JsonKeys& json) override;
  InventoryEntityList reward(PlayerState& player) override;  // of coins or diamonds, which offers raise
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
  std::vector<std::string> getTargetStrings() const override { return {purchaseId}; }

  std::string userId;  // who buys it
  std::string purchaseId;
  bool deepLinked = false;  // whether a link from outside has brought the player to it
};

struct GameVerifyPurchase : Command<500, "verify_purchase", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
  GameVerifyPurchase() = default;
  // At the time and with the offer of the purchase.
  GameVerifyPurchase(std::string receipt, std::shared_ptr<GameMakePurchase> purchase, std::string platform);
  void ownKeys(JsonKeys& json) override;
  ValidationCode checkValidity(PlayerState& player) override;
  std::vector<std::string> getTargetStrings() const override;
  friend bool operator==(const GameVerifyPurchase& a, const GameVerifyPurchase& b) {
    return a.receipt == b.receipt;
  }

  std::optional<std::string> receipt;  // never to be logged
  std::shared_ptr<GameMakePurchase> purchaseCommand;
  std::optional<std::string> platform;

 private:
  void readPurchase(const JsonObject& json);
};

struct ResponseVerifyPurchase : Command<501, "verify_purchase_response", ServerCommandResponse> {
  auto fields() { return std::tie(success, deleteReceipt, message, receipt, mail); }
  void ownKeys(JsonKeys& json) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  bool success = false;
  bool deleteReceipt = false;
  std::string message;  // why not
  std::string receipt;
  std::vector<Mail> mail;  // what was bought

 private:
  void mailKey(JsonKeys& json);
  void tellStore() const;
};

}  // namespace quav
