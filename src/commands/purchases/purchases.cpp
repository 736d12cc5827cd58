#include "commands/purchases/purchases.h"

#include "base/log.h"
#include "base/numbers.h"
#include "json/json_reader.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/ports/store_port.h"
#include "model/rules/coupons.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

const PurchasableItem* findProduct(const std::string& id) {
  return StoreCatalogConfiguration::Instance().getItemById(id);
}

}  // namespace

// --- GameMakePurchase

void GameMakePurchase::ownKeys(JsonKeys& json) {
  json.keyUnless("purchaseId", purchaseId, "");
  json.key("deepLinked", deepLinked, false);
  json.keyUnless("user", userId, "");
}

InventoryEntityList GameMakePurchase::reward(PlayerState&) {
  const PurchasableItem* product = findProduct(purchaseId);
  const InventoryEntityPtr goods = product ? product->goods() : nullptr;
  if (!goods || (!isCoins(*goods) && !isDiamonds(*goods))) return {};
  return rewardApplyCoupon({goods}, offer());
}

void GameMakePurchase::internalProcess(PlayerState&, MetricsData&) {
  if (!GameServerStateBase::isForFrontEnd || !findProduct(purchaseId)) return;
  GameServerStateBase& game = GameServerStateBase::Instance();
  game.SendMetricEvent("purchase_attempt", {{"id", purchaseId}});
  game.delayedPurchase = std::make_shared<GameMakePurchase>(*this);
}

// --- GameVerifyPurchase

GameVerifyPurchase::GameVerifyPurchase(std::string receipt, std::shared_ptr<GameMakePurchase> purchase,
                                       std::string platform)
    : receipt(std::move(receipt)), purchaseCommand(std::move(purchase)), platform(std::move(platform)) {
  when = purchaseCommand->when;
  setOfferOf(*purchaseCommand);
}

void GameVerifyPurchase::ownKeys(JsonKeys& json) {
  json.keyUnless("purchase_verify", receipt, {});
  if (json.reading()) {
    readPurchase(*json.reading());
  } else if (purchaseCommand) {
    json.writing()->add("makePurchase", purchaseCommand->toJson());
  }
  json.keyUnless("platform", platform, {});
}

void GameVerifyPurchase::readPurchase(const JsonObject& json) {
  if (json.containsKey("makePurchase")) {
    purchaseCommand = std::dynamic_pointer_cast<GameMakePurchase>(
        GameServerStateBase::Instance().internalCreateCommand(json.getJsonObject("makePurchase")));
    return;
  }
  // Once it was told in two keys of the receipt's own.
  purchaseCommand = std::make_shared<GameMakePurchase>();
  purchaseCommand->when = when;
  purchaseCommand->purchaseId = json.getString("purchaseId").value_or("");
  purchaseCommand->deepLinked = json.containsKey("deeplinked") && json.getBoolean("deeplinked");
}

ValidationCode GameVerifyPurchase::checkValidity(PlayerState&) {
  return receipt && platform ? ValidationCode::SUCCESS : ValidationCode::UNKNOWN_FAILURE;
}

std::vector<std::string> GameVerifyPurchase::getTargetStrings() const {
  return {purchaseCommand ? purchaseCommand->purchaseId : ""};
}

// --- ResponseVerifyPurchase

void ResponseVerifyPurchase::ownKeys(JsonKeys& json) {
  json.key("success", success);
  json.key("delete", deleteReceipt, false);
  json.key("message", message);
  json.key("receipt", receipt);
  mailKey(json);
}

// Older clients can read only one, as a text.
void ResponseVerifyPurchase::mailKey(JsonKeys& json) {
  constexpr int mailFormat = 1;
  if (json.reading()) {
    const Value stored = json.reading()->get("mail");
    if (stored.isList()) {
      mail = fromJson<std::vector<Mail>>(stored, mailFormat);
    } else if (stored.isText() && !stored.text().empty()) {
      mail = {Mail(mailFormat, JsonReader(stored.text()).readObject())};
    }
  } else if (getClientVersion() < clientSince::severalMails) {
    json.writing()->add("mail", mail.empty() ? "" : mail.front().toJson().ToString());
  } else if (!mail.empty()) {
    json.key("mail", mail);
  }
}

namespace {

std::int64_t uncollectedValue(const Mail& mail) {
  if (mail.allAttachmentsCollected()) return 0;
  InventoryEntityList items;
  for (const auto& [key, attachment] : mail.entities) {
    items.push_back(std::make_shared<InventoryEntity>(attachment.dbId, attachment.amount));
  }
  return sellValue(items);
}

}  // namespace

void ResponseVerifyPurchase::internalProcess(PlayerState& player, MetricsData&) {
  for (const Mail& one : mail) {
    // To be collected once, however often it comes.
    if (player.mailbox && player.mailbox->containsMailWithID(one.id)) continue;
    player.addPiggybank(CommandXPEnum::VERIFY_PURCHASE, cut32(uncollectedValue(one)));
    if (!success) continue;
    if (!player.mailbox) player.mailbox = std::make_shared<Mailbox>();
    player.mailbox->addMail(one);
  }
  if (GameServerStateBase::isForFrontEnd) tellStore();
}

void ResponseVerifyPurchase::tellStore() const {
  StorePort& store = StorePort::current();
  Log::info("The server has looked at a purchase. Success: {}", success);
  success ? store.onSuccessfulPurchase(receipt, mail)
          : store.onFailedPurchase(receipt, message, deleteReceipt);
}

}  // namespace quav
