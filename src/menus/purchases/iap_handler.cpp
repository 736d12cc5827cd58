#include "menus/purchases/iap_handler.h"

#include <algorithm>

#include "base/containers.h"
#include "base/enum_names.h"
#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/purchases/purchases.h"
#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/store.h"
#include "json/json_builders.h"
#include "json/json_serializer.h"
#include "localization/vyk_localization.h"
#include "menus/purchases/iap_menu.h"
#include "menus/purchases/purchase_mail.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/coupons.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

using State = PurchaseProgress::State;

constexpr std::int64_t checkPause = 120'000, openingPause = 10'000;  // milliseconds
constexpr const char* failedText = "PURCHASE_FAILED_MESSAGE";
constexpr const char* nobody = "MISSING_USER_ID";

GameServerState& game() { return GameServerState::Instance(); }
std::int64_t now() { return game().clock().bootMillis(); }

// Who has bought it, as the store was told; empty when that is not known.
std::string buyerOf(const Product& product) {
  const Value payload = JsonSerializer::Decode(product.payload);
  const Value* user = payload.isTable() ? payload.table().find("userid") : nullptr;
  return user && user->isText() && user->text() != nobody ? user->text() : "";
}

// Each answer ends the matter, so one question at a time is enough, however long the server is away.
bool isAsked(const GameVerifyPurchase& verify) {
  return isOutstanding<GameVerifyPurchase>([&](const auto& other) { return other == verify; });
}

}  // namespace

void IAPHandler::install() { StorePort::install(std::make_shared<IAPHandler>()); }
IAPHandler& IAPHandler::Instance() { return dynamic_cast<IAPHandler&>(StorePort::current()); }

IAPHandler::IAPHandler() : store_(Engine::current().platform().store()) {
  store_.onOpened.subscribe(this, [this] {
    isOpen_ = true;
    nextCheck_ = 0;
  });
  store_.onOpenFailed.subscribe(this,
                                [](const std::string& why) { Log::error("The store is closed: {}", why); });
  store_.onBought.subscribe(this, &IAPHandler::processPurchase);
  store_.onFailed.subscribe(this, &IAPHandler::purchaseFailed);
}

// --- every frame

// What the store tells is of use only to a player who is there.
void IAPHandler::update() {
  if (!game().ready()) return;
  if (!isOpen_ && now() >= nextOpening_) openStore();
  if (std::exchange(mayCollect_, false)) collectIAP();
  if (hasMailToShow_ && UIManager::Instance() && UIManager::Instance()->ActiveMenus() == 0) {
    hasMailToShow_ = false;
    showMailbox();
  }
  if (now() < nextCheck_) return;
  nextCheck_ = now() + checkPause;
  // Whoever has just come from the disk or from the server may not have taken everything out of the mail.
  if (player_.lock() != game().activePlayer) mayCollect_ = true;
  player_ = game().activePlayer;
  const auto pending = receipts_.pending();
  for (const auto& verify : pending) validateReceiptOnline(*verify);
}

void IAPHandler::openStore() {
  nextOpening_ = now() + openingPause;
  std::vector<Product> products;
  for (const auto& item : StoreCatalogConfiguration::Instance().inventory) {
    Product& product = products.emplace_back();
    product.id = item->Id;
    product.type = static_cast<int>(item->type);
    product.price = item->getPriceInCentsUSD() / 100.0;
    product.priceText = fmt::format("${:.2f}", product.price);
    product.isAvailable = item->AvailableToPurchase;
  }
  store_.open(std::move(products));
}

// --- what it costs

bool IAPHandler::isPractice() const { return store_.takesPatience; }

std::int64_t IAPHandler::secondsToWait(const PurchasableItem& item) const {
  const Product* product = store_.find(item.Id);
  return product ? (store_.millisToWait(*product) + 999) / 1000 : 0;
}

std::string IAPHandler::priceOf(const PurchasableItem& item) const {
  if (isPractice()) return VykLocalization::getString("IAP_FREE_COST");
  const Product* product = store_.find(item.Id);
  return product ? product->priceText : "";
}

// --- buying

void IAPHandler::LinkMenu(IAPMenu& menu) {
  UnlinkMenu();
  menu_ = menu;
  progressed.subscribe(&menu, &IAPMenu::showProgress);
}

void IAPHandler::UnlinkMenu() {
  if (menu_) progressed.unsubscribeAll(menu_.get());
  menu_ = nullptr;
}

std::shared_ptr<GameMakePurchase> IAPHandler::purchaseOf(const PurchasableItem& item, const Offer* offer,
                                                         bool deepLinked) {
  const auto purchase =
      game().command<GameMakePurchase>(game().activePlayer->info.userId, item.Id, deepLinked);
  const CouponType type =
      item.entity == CoinsID() ? CouponType::GOLD_MULTIPLIER : CouponType::DIAMOND_MULTIPLIER;
  purchase->setOffer(offer         ? *offer
                     : item.entity ? findStrongestOffer(*purchase, type, false)
                                   : findBestOffer(*purchase, true));
  return purchase;
}

void IAPHandler::Purchase(const std::shared_ptr<GameMakePurchase>& purchase) {
  if (isBuying_) return progressed(progress_);
  isBuying_ = true;
  const Product* product = isOpen_ ? store_.find(purchase->purchaseId) : nullptr;
  if (!product || !product->isAvailable) {
    Log::warning("{} cannot be bought now", purchase->purchaseId);
    return end({});
  }
  tell({State::waiting, "VERIFYING_PURCHASE"});
  // The store sells nothing twice at once. What another player here still waits for stands in the book.
  const GameVerifyPurchase* waiting = receipts_.findPending(product->receipt);
  if (waiting && waiting->purchaseCommand && waiting->purchaseCommand->userId != purchase->userId)
    store_.confirm(product->id);
  receipts_.setLast(purchase);
  const std::string buyer = purchase->userId.empty() ? nobody : purchase->userId;
  store_.buy(purchase->purchaseId, JsonObjectBuilder().add("userid", buyer).build().ToString());
}

// The store has taken the money, now or before the last restart.
void IAPHandler::processPurchase(const Product& product) {
  if (!game().activePlayer) return;  // the store tells again
  game().SendMetricEvent("purchase_process", {{"id", product.id}});
  if (receipts_.findPending(product.receipt)) return end({State::failed, "PURCHASE_ALREADY_PROCESSING"});
  if (const auto ending = receipts_.ending(product.receipt)) {
    complete(product.receipt);
    const bool hasGoods =
        *ending == ReceiptBook::Reason::Success || *ending == ReceiptBook::Reason::AlreadyRewarded;
    return end(hasGoods ? PurchaseProgress{State::succeeded} : PurchaseProgress{State::failed, failedText});
  }
  if (isBuying_ && receipts_.last()->purchaseId == product.id) receipt_ = product.receipt;
  receipts_.add(product.receipt, purchaseFor(product));
  validateReceiptOnline(*receipts_.findPending(product.receipt));
}

std::shared_ptr<GameMakePurchase> IAPHandler::purchaseFor(const Product& product) {
  const std::string buyer = buyerOf(product);
  const auto& last = receipts_.last();
  if (last && last->purchaseId == product.id && (buyer.empty() || last->userId == buyer)) return last;
  const PurchasableItem* item = StoreCatalogConfiguration::Instance().getItemById(product.id);
  const auto purchase =
      item ? purchaseOf(*item)
           : game().command<GameMakePurchase>(game().activePlayer->info.userId, product.id, false);
  if (!buyer.empty()) purchase->userId = buyer;
  return purchase;
}

void IAPHandler::purchaseFailed(const Product& product, PurchaseFailure failure) {
  const std::string reason = nameOf(failure);
  game().SendMetricEvent("purchase_failed", {{"reason", reason}});
  Log::warning("The store did not sell {}: {}", product.storeId, reason);
  switch (failure) {
    case PurchaseFailure::alreadyPending:
    case PurchaseFailure::cancelled:
    case PurchaseFailure::duplicate:
      return end({});
    default:
      return end({State::failed, failedText});
  }
}

// --- the game server

void IAPHandler::validateReceiptOnline(const GameVerifyPurchase& pending) {
  if (!game().ready()) nextCheck_ = 0;  // as soon as it is
  if (!game().ready() || isAsked(pending)) return;
  const std::string buyer = pending.purchaseCommand ? pending.purchaseCommand->userId : "";
  if (!buyer.empty() && buyer != game().activePlayer->info.userId) return;  // waits for that player
  const auto verify =
      std::dynamic_pointer_cast<GameVerifyPurchase>(game().internalCreateCommand(pending.toJson()));
  if (!verify) return Log::error("A receipt cannot be sent");
  // The offer holds as the purchase has it. Its token may be gone, which must not keep the receipt back.
  if (game().commandValidate(*verify) == ValidationCode::INVALID_OFFER) verify->setOffer(defaultOffer());
  if (isBuying_) tell({State::waiting, "VERIFYING_PURCHASE_SERVER"});
  game().SendMetricEvent("purchase_validation", {{"id", verify->getTargetStrings().front()}});
  game().commandExecute(verify);
}

void IAPHandler::onSuccessfulPurchase(const std::string& receipt, const std::vector<Mail>& mail) {
  const GameVerifyPurchase* pending = receipts_.findPending(receipt);
  const std::string product = pending ? pending->getTargetStrings().front() : "";
  game().SendMetricEvent("purchase_success", {{"id", product}});
  if (pending) {
    receipts_.close(receipt, ReceiptBook::Reason::Success);
    complete(receipt);
  }
  for (const Mail& one : mail) newMail_.push_back(one.id);
  mayCollect_ = true;
  endOf(receipt, {pending ? State::succeeded : State::none, "", product});
}

void IAPHandler::onFailedPurchase(const std::string& receipt, const std::string& message,
                                  bool deleteReceipt) {
  Log::error("The server refuses a purchase: {}", message);
  const bool isRewarded = message == "ALREADY_REWARDED", isEmpty = message == "RECEIPT_EMPTY";
  const bool hadReceipt = receipts_.findPending(receipt);
  if (deleteReceipt || isRewarded) {
    receipts_.close(receipt, isRewarded ? ReceiptBook::Reason::AlreadyRewarded
                             : isEmpty  ? ReceiptBook::Reason::Empty
                                        : ReceiptBook::Reason::Invalid);
    complete(receipt);
  }
  std::map<std::string, std::string> facts{{"hadReceipt", hadReceipt ? "True" : "False"},
                                           {"delete", deleteReceipt ? "True" : "False"}};
  if (!message.empty()) facts["message"] = message;
  game().SendMetricEvent("purchase_validation_failed", facts);
  if (!isRewarded) return endOf(receipt, {State::failed, isEmpty ? message : failedText});
  // An answer was lost, but not what it brought.
  mayCollect_ = true;
  endOf(receipt, {hadReceipt ? State::succeeded : State::none});
}

void IAPHandler::complete(const std::string& receipt) {
  const std::vector<Product> products = store_.products();
  for (const Product& product : products) {
    if (product.receipt == receipt) store_.confirm(product.id);
  }
}

void IAPHandler::collectIAP() {
  const bool isAllTaken = collectPurchases(std::exchange(newMail_, {}));
  hasMailToShow_ = !isAllTaken && UIManager::Instance() && UIManager::Instance()->ActiveMenus() > 0;
}

// --- telling

void IAPHandler::tell(PurchaseProgress progress) {
  progress_ = std::move(progress);
  progressed(progress_);
}

// Old receipts are looked at again and again. That is news only when one of them has brought something, and
// nothing that the player is buying now.
void IAPHandler::endOf(const std::string& receipt, PurchaseProgress progress) {
  const bool isOld = !isBuying_ || (!receipt.empty() && receipt != receipt_);
  if (isOld && (isBuying_ || progress.state != State::succeeded)) return;
  end(std::move(progress));
}

void IAPHandler::end(PurchaseProgress progress) {
  receipt_.clear();
  if (progress.state == State::succeeded) progress.text = "PURCHASE_SUCCESS_MESSAGE";
  const bool isUnseen = std::exchange(isBuying_, false) && !progressed.hasListeners();
  tell(std::move(progress));
  if (isUnseen && progress_.state != State::none)
    InterfacePort::current().DisplayNotification(progress_.text);
}

}  // namespace quav
