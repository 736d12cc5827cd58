#include "commands/purchases/purchases.h"
#include "base/enum_names.h"
#include "base/text.h"
#include "client/served_game.h"
#include "engine/assets/files.h"
#include "engine/platform/platform.h"
#include "engine/platform/store.h"
#include "menus/purchases/iap_handler.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/player/coupon_list.h"
#include "model/ports/metrics_port.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"
#include "services/vyk_social.h"

namespace quav {
namespace {

using State = PurchaseProgress::State;

const PurchasableItem& product(std::string_view word) {
  return *StoreCatalogConfiguration::Instance().getItems(word).at(0);
}

// A player who buys, on a device that can be switched off at any moment.
struct PurchasesTest : ServedTest, ServedGame {
  PurchasesTest() { restart(); }
  ~PurchasesTest() override {
    GameServerState::disableServer = false;
    StorePort::install(nullptr);
  }
  void restart() {
    ServedGame::restart();
    IAPHandler::install();
    IAPHandler::Instance().progressed.subscribe(
        &told, [this](const PurchaseProgress& progress) { states.push_back(progress.state); });
    startPlaying();
  }
  void playOffline() {
    GameServerState::disableServer = true;
    restart();
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) GameServerState::disableServer ? frame(100) : settle();
  }
  void buy(std::string_view word) {
    ASSERT_EQ(game().tryCommand(IAPHandler::purchaseOf(product(word))), ValidationCode::SUCCESS);
  }
  std::int64_t pearls() const { return count(DiamondsID()); }

  Store& store = engine.platform().store();
  Tracked told;
  std::vector<State> states;
};

TEST_F(PurchasesTest, WhatWasPaidForComesOnceWhereverTheProgramEnds) {
  playOffline();
  frames(5);
  for (int end = 0; end < 12; ++end) {
    const std::int64_t before = pearls();
    if (end % 3 == 1) store.purchases.next({.afterRestart = true});
    if (end % 3 == 2) store.purchases.next({}, {.times = 2});  // the store says everything twice
    buy("diamonds");
    frames(end);
    restart();
    frames(20);
    // Nobody has paid yet before the command has reached the store.
    const bool isPaid = end > 0;
    EXPECT_EQ(pearls(), before + (isPaid ? product("diamonds").amount : 0)) << end;
    for (const Product& sold : store.products()) EXPECT_EQ(sold.receipt, "") << end;
    frame(130'000);  // when receipts are looked through again
    frames(20);
    EXPECT_EQ(pearls(), before + (isPaid ? product("diamonds").amount : 0)) << end;
  }
}

TEST_F(PurchasesTest, WhatTheServerHasPutBackIntoTheMailIsTakenAgain) {
  playOffline();
  frames(5);
  const std::int64_t before = pearls();
  buy("diamonds");
  frames(20);
  const auto fresh = player().deepCopy();
  Mailbox& mailbox = *fresh->mailbox;
  ASSERT_EQ(mailbox.numMail(), 1);
  const std::string id = mailbox.mail().begin()->first;
  for (auto& [key, attachment] : mailbox[id].entities) attachment.numCollected = 0;
  fresh->inventory.internalSetItem(InventoryEntity(DiamondsID(), before));
  game().resetPlayerState(fresh);
  frame(130'000);
  frames(20);
  EXPECT_EQ(pearls(), before + product("diamonds").amount);
}

TEST_F(PurchasesTest, ASaleAndAPackGiveWhatTheyPromise) {
  playOffline();
  const auto sale = std::make_shared<Offer>();
  sale->databaseId = 900;
  sale->diamondMultiplier = 200;
  sale->commands = {502};
  game().couponList->addCoupon(sale);
  frames(5);
  const std::int64_t before = pearls();
  buy("diamonds");
  frames(20);
  EXPECT_EQ(pearls(), before + 2 * product("diamonds").amount);
  game().couponList->removeCoupon(900);

  const std::int32_t token = tuning().starterPackToken.Id();
  play<GainCommand>(token, 1);
  const std::int64_t shells = count(coins);
  buy("starterpack");
  frames(20);
  EXPECT_EQ(count(coins), shells + 1000);
  EXPECT_EQ(count(token), 0);  // it was the only one

  const std::int64_t saved = pearls();
  play<GainCommand>(tuning().piggybankCoin.Id(), 25'500'000);
  buy("hammer");
  frames(20);
  EXPECT_GE(pearls(), saved + 25);
  EXPECT_EQ(count(tuning().piggybankHammer.Id()), 0);
}

// The scripted server says to each receipt what the test wants.
struct AnsweredPurchasesTest : PurchasesTest {
  AnsweredPurchasesTest() {
    server.respond([this](const ServerRequest& request) {
      const std::string text = request.isAuth() ? "" : request.data().ToString();
      const std::size_t at = text.find("purchase_verify");
      if (at == text.npos) return usual(request);
      ++asked;
      std::string answers;
      const JsonArray commands = request.data().getJsonArray("commands");
      for (const JsonObject& command : commands.objects()) {
        if (command.getInt("command") != 500) continue;
        JsonObjectBuilder answer;
        answer.add("command", 501).add("when", 1).add("success", false).add("delete", deletes);
        answer.add("message", message).add("receipt", *command.getString("purchase_verify"));
        answers += (answers.empty() ? "" : ",") + answer.build().ToString();
      }
      return ServerAnswer{accepted(request, answers)};
    });
  }
  std::atomic<int> asked = 0;
  std::string message = "RECEIPT_UNKNOWN_ERROR";
  bool deletes = false;
};

TEST_F(AnsweredPurchasesTest, AReceiptIsSentUntilTheServerHasDecided) {
  frames(5);
  buy("diamonds");
  frames(10);
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(states, (std::vector{State::waiting, State::waiting, State::failed}));
  EXPECT_NE(store.find(product("diamonds").Id)->receipt, "");
  wait(130);
  EXPECT_EQ(asked, 2);
  EXPECT_EQ(states.size(), 3) << "the player has been told";
  store.purchases.next({.afterRestart = true});  // in other words, the store hesitates
  buy("coins");
  wait(130);
  EXPECT_EQ(asked, 3);
  EXPECT_EQ(states.back(), State::waiting) << "it was another purchase that failed";

  // Another player on this device must not have it.
  player().info.userId = "somebody else";
  restart();
  player().info.userId = "somebody else";
  wait(130);
  const int before = asked;
  player().info.userId = "user1";
  message = "ALREADY_REWARDED";  // the server had sent the goods, and the answer was lost
  wait(130);
  EXPECT_GT(asked, before);
  EXPECT_EQ(store.find(product("diamonds").Id)->receipt, "");
  EXPECT_EQ(states.back(), State::succeeded);
  const int after = asked;
  wait(130);
  EXPECT_EQ(asked, after);
}

TEST_F(PurchasesTest, ReceiptsOfOlderVersionsAndDamagedOnesAreRead) {
  const auto read = [](const std::string& file) {
    VykSocial::SaveFile("vykStoreBilling", "unverified_receipts", file);
    const ReceiptBook first;  // writes the old form anew
    const ReceiptBook book;
    std::string all;
    for (const auto& verify : book.pending())
      all += *verify->receipt + " for " + verify->getTargetStrings().front() + "; ";
    EXPECT_FALSE(book.ending("")) << "it names no purchase";
    const auto ending = book.ending("old");
    return all + (ending ? std::string(nameOf(*ending)) : "open");
  };
  EXPECT_EQ(read(R"({"rs":[{"obj":{"r":"a","p_id":"x","t":"1"}},)"
                 R"({"obj":{"r":"b","p_c":{"command":502,"when":1,"purchaseId":"y","deepLinked":false}}}]})"),
            "a for x; b for y; open");
  EXPECT_EQ(read(R"({"ac":[{"command":500,"when":1},{"command":500,"when":1,"purchase_verify":"c",)"
                 R"("purchaseId":"z","platform":"android"}],"cc":{"old":{"r":["Success","Invalid"]}}})"),
            "c for z; Invalid");
  const std::filesystem::path kept =
      TestFolder::path / "saves" / "vykStoreBilling" / "unverified_receipts.damaged";
  EXPECT_NE(decodeUtf8(readFile(kept)).find(R"({"command":500,"when":1},)"), std::string::npos)
      << "somebody has paid for what could not be read";
  EXPECT_EQ(
      read(R"({"ac":[{"command":500,"when":1,"purchase_verify":"c","purchaseId":"z","platform":"android"},)"
           R"({"command":500,"when":{}},5,{"command":500,"when":1,"purchase_verify":"d",)"
           R"("purchaseId":"y"}],"cc":{"bad":7,"old":{"r":["Empty"]},"":{"r":["Empty"]}}})"),
      "c for z; d for y; Empty");
  EXPECT_EQ(read("no receipts"), "open");
}

TEST_F(PurchasesTest, NobodyReadsAReceiptInLogsAndMetrics) {
  struct Listener : MetricsPort {
    void LogEvent(const std::string& name, const std::map<std::string, std::string>& data) override {
      for (const auto& [key, value] : data) heard += name + " " + value + "\n";
    }
    std::string heard;
  };
  const auto listener = std::make_shared<Listener>();
  MetricsPort::install(listener);
  Log::onLog().subscribe(&told, [&](const LogRecord& record) { listener->heard += record.text; });
  playOffline();
  frames(5);
  buy("diamonds");
  frames(20);
  MetricsPort::install(nullptr);
  EXPECT_NE(listener->heard.find("purchase_success"), std::string::npos);
  EXPECT_EQ(listener->heard.find("transaction"), std::string::npos) << listener->heard;
}

}  // namespace
}  // namespace quav
