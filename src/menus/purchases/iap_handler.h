#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/event.h"
#include "menus/purchases/receipt_book.h"
#include "model/ports/store_port.h"

namespace quav {

class IAPMenu;
class Offer;
class PlayerState;
class PurchasableItem;
class Store;
struct Product;
enum class PurchaseFailure;

// How far a purchase is, for the menu that shows it.
struct PurchaseProgress {
  enum class State { none, waiting, succeeded, failed };

  State state = State::none;
  std::string text{};       // a key
  std::string productId{};  // when it has succeeded; empty when nobody knows
};

// Buys for real money, one thing at a time. The store takes the money and gives a receipt. The game server
// looks at that and sends the goods as mail, out of which currencies are taken at once. Only then does the
// store hear that the purchase is complete: until then it tells of it again at each start, and so it goes on
// from wherever the program ended.
class IAPHandler final : public StorePort, public Tracked {
 public:
  static void install();  // for each start of the game
  static IAPHandler& Instance();
  IAPHandler();

  // A command that buys it now. Without an offer it is the one that gives most.
  static std::shared_ptr<GameMakePurchase> purchaseOf(const PurchasableItem& item,
                                                      const Offer* offer = nullptr, bool deepLinked = false);

  bool IsInitialized() const { return isOpen_; }  // the store sells

  // --- what it costs
  std::string priceOf(const PurchasableItem& item) const;  // as the player reads it
  // Where there is no shop, purchases are practice: they cost a little patience instead of money.
  bool isPractice() const;
  std::int64_t secondsToWait(const PurchasableItem& item) const;

  // --- buying. What the player does is a GameMakePurchase, which ends up here
  void Purchase(const std::shared_ptr<GameMakePurchase>& purchase) override;
  Event<const PurchaseProgress&> progressed;
  void LinkMenu(IAPMenu& menu);  // which tells the player; one at a time
  void UnlinkMenu();
  bool purchaseLock() const { return isBuying_; }

  // --- what the game tells
  void update() override;
  void onSuccessfulPurchase(const std::string& receipt, const std::vector<Mail>& mail) override;
  void onFailedPurchase(const std::string& receipt, const std::string& message, bool deleteReceipt) override;

 private:
  void openStore();
  void processPurchase(const Product& product);
  void purchaseFailed(const Product& product, PurchaseFailure failure);
  std::shared_ptr<GameMakePurchase> purchaseFor(const Product& product);
  void validateReceiptOnline(const GameVerifyPurchase& pending);
  void complete(const std::string& receipt);  // tells the store
  void collectIAP();
  void tell(PurchaseProgress progress);
  void end(PurchaseProgress progress);                                // others can begin
  void endOf(const std::string& receipt, PurchaseProgress progress);  // as the server has said

  Store& store_;
  Ref<IAPMenu> menu_;
  ReceiptBook receipts_;
  PurchaseProgress progress_;
  bool isBuying_ = false;
  std::string receipt_;  // of what is being bought, once it is paid for
  bool isOpen_ = false;
  std::int64_t nextOpening_ = 0, nextCheck_ = 0;  // when, since the device was started
  std::weak_ptr<PlayerState> player_;             // at the last check
  bool mayCollect_ = false;                       // there may be purchases in the mailbox
  std::vector<std::string> newMail_;
  bool hasMailToShow_ = false;  // once all menus are closed
};

}  // namespace quav
