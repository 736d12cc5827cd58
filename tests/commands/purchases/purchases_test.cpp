#include "commands/purchases/purchases.h"

#include "base/log.h"
#include "commands/command_test.h"
#include "model/catalogue/offer.h"
#include "model/player/coupon_list.h"
#include "model/ports/store_port.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

using enum ValidationCode;

constexpr const char* pearls = "com.vellumfen.quav2.diamonds.99";
constexpr const char* shells = "com.vellumfen.quav2.coins.99";
constexpr const char* piggybankHammer = "com.vellumfen.quav2.hammer.299";

struct Shop : StorePort {
  void onSuccessfulPurchase(const std::string& receipt, const std::vector<Mail>& mail) override {
    heard += fmt::format("{}: {} mails; ", receipt, mail.size());
  }
  void onFailedPurchase(const std::string& receipt, const std::string& message, bool) override {
    heard += fmt::format("{} refused: {}; ", receipt, message);
  }
  std::string heard;
};

struct PurchaseTest : CommandTest {
  PurchaseTest() { StorePort::install(shop); }
  ~PurchaseTest() override { StorePort::install(nullptr); }

  static Mail mailWith(const std::string& id, std::int32_t item, std::int32_t amount) {
    Mail mail;
    mail.id = id;
    Attachment& attachment = mail.entities.add("0", {});
    attachment.dbId = item;
    attachment.amount = amount;
    return mail;
  }

  std::shared_ptr<Shop> shop = std::make_shared<Shop>();
};

TEST_F(PurchaseTest, TheStoreGoesOnOnceWithWhatItHas) {
  const auto buy = [](const std::string& id) {
    return command<GameMakePurchase>(std::string("me"), id, true);
  };
  run({{"", {}, buy("no such thing"), ""}});
  EXPECT_FALSE(game().delayedPurchase);
  run({{"", {}, buy(shells), ""}});
  ASSERT_TRUE(game().delayedPurchase);
  EXPECT_EQ(game().delayedPurchase->purchaseId, shells);
  game().delayedPurchase = nullptr;
}

TEST_F(PurchaseTest, OffersRaiseCurrencies) {
  const auto sale = std::make_shared<Offer>();
  sale->databaseId = 900;
  sale->goldMultiplier = 300;
  sale->diamondMultiplier = 150;
  sale->commands = {502};
  game().couponList->addCoupon(sale);
  const auto rewardOf = [&](const std::string& id) {
    const auto purchase = game().command<GameMakePurchase>(std::string("me"), id, false);
    purchase->setOffer(*sale);
    const InventoryEntityList reward = purchase->reward(player());
    return listToString(&reward);
  };
  EXPECT_EQ(rewardOf(shells), "[[4, 1500]]");
  EXPECT_EQ(rewardOf(pearls), "[[2, 22]]");
  EXPECT_EQ(rewardOf(piggybankHammer), "[]");
  EXPECT_EQ(rewardOf("no such thing"), "[]");
  game().couponList->removeCoupon(900);
}

TEST_F(PurchaseTest, AReceiptBelongsToItsPurchase) {
  const auto purchase = game().command<GameMakePurchase>(std::string("me"), std::string("coins"), true);
  pass(5000);
  const GameVerifyPurchase verify("receipt", purchase, "android");
  EXPECT_EQ(verify.when, purchase->when);
  const auto read =
      std::dynamic_pointer_cast<GameVerifyPurchase>(game().internalCreateCommand(verify.toJson()));
  ASSERT_TRUE(read);
  EXPECT_EQ(*read, verify);
  EXPECT_EQ(read->toJson().ToString(), verify.toJson().ToString());
  EXPECT_EQ(read->getTargetStrings(), std::vector<std::string>{"coins"});
  EXPECT_EQ(read->valid(player()), SUCCESS);

  const auto old = std::dynamic_pointer_cast<GameVerifyPurchase>(game().internalCreateCommand(readJson(
      R"({"command":500, "when":7, "purchase_verify":"r", "purchaseId":"coins", "deeplinked":true})")));
  ASSERT_TRUE(old);
  EXPECT_EQ(old->purchaseCommand->purchaseId, "coins");
  EXPECT_TRUE(old->purchaseCommand->deepLinked);
  EXPECT_EQ(old->purchaseCommand->when, ServerTime(7));
  EXPECT_EQ(old->valid(player()), UNKNOWN_FAILURE);  // without a platform
}

TEST_F(PurchaseTest, WhatWasBoughtComesByMailAndEachMailCountsOnce) {
  const auto answer = [](bool success, std::vector<Mail> mail) {
    runOnBoth(game().command<ResponseVerifyPurchase>(success, true, "why", "r", mail));
  };
  Log::setPrinted(false);
  answer(true, {mailWith("a", coins, 1000), mailWith("b", coins, 3000)});
  EXPECT_EQ(player().mailbox->numMail(), 2);
  EXPECT_EQ(count(piggybankCoin), 4000);
  answer(true, {mailWith("a", coins, 1000)});  // again
  EXPECT_EQ(count(piggybankCoin), 4000);
  answer(false, {});
  Log::setPrinted(true);
  EXPECT_EQ(shop->heard, "r: 2 mails; r: 1 mails; r refused: why; ");
}

TEST_F(PurchaseTest, OldClientsReadOneMailAsAText) {
  const auto roundTrip = [&](int clientVersion, std::vector<Mail> mail) {
    game().clientVersion = clientVersion;
    const auto made = game().command<ResponseVerifyPurchase>();
    made->mail = std::move(mail);
    const JsonObject json = made->toJson();
    const auto read = std::dynamic_pointer_cast<ResponseVerifyPurchase>(game().internalCreateCommand(json));
    const Value stored = json.get("mail");
    return fmt::format("{}, {} read",
                       stored.isText()   ? "text"
                       : stored.isList() ? "list"
                                         : "none",
                       read->mail.size());
  };
  const std::vector<Mail> two = {mailWith("a", coins, 1000), mailWith("b", coins, 3000)};
  EXPECT_EQ(roundTrip(12831, two), "text, 1 read");
  EXPECT_EQ(roundTrip(12831, {}), "text, 0 read");
  EXPECT_EQ(roundTrip(12832, two), "list, 2 read");
  EXPECT_EQ(roundTrip(12832, {}), "none, 0 read");
}

TEST_F(PurchaseTest, NoLogHasAReceipt) {
  std::string logged;
  Tracked listener;
  Log::onLog().subscribe(&listener, [&](const LogRecord& record) { logged += record.text; });
  Log::setPrinted(false);
  const auto broken =
      readJson(R"({"command":501, "when":1, "success":true, "message":"", "receipt":"secret",)"
               R"("mail":"{"})");
  EXPECT_FALSE(game().internalCreateCommand(broken));
  Log::setPrinted(true);
  EXPECT_NE(logged, "");
  EXPECT_EQ(logged.find("secret"), std::string::npos) << logged;
}

}  // namespace
}  // namespace quav
