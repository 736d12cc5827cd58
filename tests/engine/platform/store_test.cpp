/*
 * Plays purchases through whole sessions of the game and checks what the store tells its
 * subscribers, and in which order. Session joins a clock, an engine and its store: the subscribers
 * write to told, and frames() advances the game and hands those lines over. A purchase is
 * confirmed as soon as it is told, unless confirms is off. Cases about a restart end one Session
 * and begin another on the same folder, which is all that the two share.
 */
#include "engine/platform/store.h"

#include "base/clock.h"
#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/temporary_folder.h"

namespace quav {
namespace {

using Lines = std::vector<std::string>;

// One session of the game with an open shop that writes down what the store tells.
struct Session : Tracked {
  // The members are ready before this body runs, in the order of their declaration: clock, then
  // the engine that uses it, then the store the subscriptions need.
  explicit Session(std::filesystem::path data = {}) : engine({.data = std::move(data), .clock = &clock}) {
    store.onOpened.subscribe(this, [this] { told.push_back("opened"); });
    store.onOpenFailed.subscribe(this, [this](const std::string& why) { told.push_back("closed: " + why); });
    store.onBought.subscribe(this, [this](const Product& product) {
      told.push_back("bought " + product.id);
      receipts.push_back(product.receipt);
      // An unconfirmed purchase stays open: it blocks another one of the same product and is told
      // again in the next session.
      if (confirms) store.confirm(product.id);
    });
    store.onFailed.subscribe(this, [this](const Product& product, PurchaseFailure failure) {
      told.push_back("failed " + product.id + " " + std::to_string(static_cast<int>(failure)));
    });
  }
  Lines frames(int count = 3) {
    for (int i = 0; i < count; ++i) engine.frame(0.5);
    return std::exchange(told, {});
  }
  void open() { store.open({{.id = "coins"}, {.id = "gems"}, {.id = "gone", .isAvailable = false}}); }

  ManualClock clock;
  Engine engine;
  Store& store = engine.platform().store();
  Lines told, receipts;
  bool confirms = true;
};

TEST(Store, SellsOnlyWhileOpenAndAnswersInALaterFrame) {
  Session session;
  session.store.buy("coins");
  EXPECT_EQ(session.frames(), Lines{"failed coins 0"});

  session.store.openings.next("no network");
  session.open();
  EXPECT_EQ(session.frames(), Lines{"closed: no network"});
  EXPECT_FALSE(session.store.isOpen());
  session.open();
  EXPECT_EQ(session.frames(), Lines{"opened"});

  session.store.buy("coins", "for \"me\"");
  EXPECT_EQ(session.told, Lines{});
  EXPECT_EQ(session.frames(), Lines{"bought coins"});
  EXPECT_NE(session.receipts.at(0).find(R"("for \"me\"")"), std::string::npos) << session.receipts[0];
  // Confirming has cleared the receipt in the store, so the copy the session took beforehand is
  // the one to check.
  EXPECT_EQ(session.store.find("coins")->receipt, "");

  session.store.buy("gone");
  session.store.buy("unheard of");
  EXPECT_EQ(session.frames(), (Lines{"failed gone 2", "failed unheard of 2"}));
}

TEST(Store, FollowsItsScript) {
  Session session;
  session.open();
  session.frames();

  session.store.purchases.next({.failure = PurchaseFailure::cancelled});
  // The scripts are used up in order: coins gets the cancellation, gems this one. Three frames
  // make 1.5 seconds, short of the delay of 2; the next three reach 3 seconds, and the same
  // purchase is told twice with one receipt.
  session.store.purchases.next({}, {.delay = 2, .times = 2});
  session.store.buy("coins");
  session.store.buy("gems");
  EXPECT_EQ(session.frames(3), Lines{"failed coins 4"});
  EXPECT_EQ(session.frames(3), (Lines{"bought gems", "bought gems"}));
  EXPECT_EQ(session.receipts.at(0), session.receipts.at(1));

  session.store.deliver("coins");
  EXPECT_EQ(session.frames(), Lines{"bought coins"});
  EXPECT_NE(session.receipts.at(2), session.receipts.at(1));
}

TEST(Store, TellsOfAPurchaseUntilItIsConfirmed) {
  const TemporaryFolder folder;
  std::string receipt;
  {
    Session session(folder.path);
    session.confirms = false;
    session.open();
    session.frames();
    // Taken by "gems", which is bought first; it stays silent in this session and turns up in the
    // next.
    session.store.purchases.next({.afterRestart = true});
    session.store.buy("gems");
    session.store.buy("coins");
    EXPECT_EQ(session.frames(), Lines{"bought coins"});
    receipt = session.receipts.at(0);
    session.store.buy("coins");
    EXPECT_EQ(session.frames(), Lines{"failed coins 1"});
  }
  {
    Session session(folder.path);
    session.open();
    // This session confirms both, which is why the third one hears only that the store has opened.
    EXPECT_EQ(session.frames(), (Lines{"opened", "bought coins", "bought gems"}));
    EXPECT_EQ(session.receipts.at(0), receipt);
  }
  Session session(folder.path);
  session.open();
  EXPECT_EQ(session.frames(), Lines{"opened"});
}

TEST(Store, TakesADayOfPatienceForEachDollarWhereItIsToldTo) {
  const TemporaryFolder folder;
  const auto wait = [](Session& session, const char* id) {
    return session.store.millisToWait(*session.store.find(id)) / 3'600'000;
  };
  constexpr std::int64_t start = 1'704'000'000'000, hour = 3'600'000;
  {
    Session session(folder.path);
    session.clock.calendar = start;
    session.store.takesPatience = true;
    session.store.open({{.id = "small", .price = 1}, {.id = "big", .price = 3}});
    session.frames();
    session.store.buy("big");
    session.store.buy("small");
    EXPECT_EQ(session.frames(), (Lines{"failed big 5", "bought small"}));
    EXPECT_EQ(wait(session, "small"), 24);
  }
  Session session(folder.path);
  session.clock.calendar = start + 30 * hour;
  session.store.takesPatience = true;
  session.store.open({{.id = "small", .price = 1}, {.id = "big", .price = 3}});
  session.frames();
  EXPECT_EQ(wait(session, "small"), 0);
  // A price of 3 means 3 * 24 = 72 hours, of which 30 have passed across the restart, leaving 42.
  // For "small", 24 - 30 would be negative and is given as 0.
  EXPECT_EQ(wait(session, "big"), 42);
}

}  // namespace
}  // namespace quav
