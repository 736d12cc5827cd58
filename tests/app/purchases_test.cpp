#include "app/game_fixture.h"
#include "commands/inventory/tokens.h"
#include "engine/platform/ads.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"
#include "engine/platform/store.h"
#include "engine/ui/sprite_widget.h"
#include "menus/purchases/iap_handler.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/coupon_list.h"
#include "model/rules/mail/mailbox.h"
#include "services/metrics_bridge.h"

namespace quav {
namespace {

struct PurchasesOnIslandTest : IslandFixture {
  Store& store = engine.platform().store();
};

TEST_F(PurchasesOnIslandTest, WhoLacksPearlsFindsThemInTheStore) {
  // Another player on this device still waits for the same pearls.
  store.buy("com.vellumfen.quav2.diamonds.99", R"({"userid":"another"})");
  store.takesPatience = true;
  MetricsBridge::Init("live");
  player().inventory.internalSetItem(InventoryEntity(DiamondsID(), 0));
  play(R"(
click "FARM"
wait "menu_constructor_farm/RECIPE_MANGO"
wait 1
drag "RECIPE_MANGO/Object sprite" to "queue_slot_0"
wait 1
click "queue_slot_0"
click "Use diamonds"
wait "menu_popup_buy_materials"
wait 0.5)");
  shoot("currency_lacking");
  play(R"(
click "menu_popup_buy_materials/Yes"
wait "menu_currency/IAP_DIAMONDS_HANDFUL"
expect "menu_currency/Title text" "STAR PEARLS"
expect "IAP_DIAMONDS_HANDFUL/Cost label" "Free"
wait 1)");
  shoot("currency");
  play(R"(
click "IAP_DIAMONDS_POUCH/Buy"
expect "menu_popup_notification/Text" "*patient*"
wait 0.5)");
  shoot("currency_patience");
  play(R"(
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "IAP_DIAMONDS_HANDFUL/Buy"
wait "menu_popup_confirmation"
wait 0.5)");
  shoot("currency_question");
  play(R"(
click "menu_popup_confirmation/Yes"
wait "Blocker/Done"
wait 1)");
  shoot("currency_success");
  EXPECT_EQ(count(DiamondsID()), 15);
  play(R"(
expect "Diamonds/Amount" "15"
click "Blocker/Done"
expect no "Blocker/Done"
click "menu_currency/Close"
wait no "menu_currency"
click "Coins/Buy"
wait "menu_currency/IAP_COINS_HANDFUL"
expect "menu_currency/Title text" "SHELLS"
wait 1)");
  shoot("currency_coins");
  IAPHandler::Instance().UnlinkMenu();
  EXPECT_FALSE(IAPHandler::Instance().progressed.hasListeners());
  const auto& events = engine.platform().metrics().entries();
  EXPECT_EQ(std::ranges::count(events, "iap_menu_open", &Metrics::Entry::name), 2);
}

TEST_F(PurchasesOnIslandTest, AFailureIsToldAndAnInterruptedPurchaseGoesOn) {
  const std::int64_t before = count(DiamondsID());
  engine.platform().ads().offer("offerwall_diamonds", {});
  engine.platform().ads().showings.next(Ads::End::failed);
  store.purchases.next({.failure = PurchaseFailure::declined});
  play(R"(
wait "ContextButton_Shop"
wait 1
click "Diamonds/Buy"
click "menu_popup_notification/OK"
wait "menu_popup_notification/Text"
expect "menu_popup_notification/Text" "*password*"
click "menu_popup_notification/OK"
wait "menu_currency"
wait 1
expect "IAP_DIAMONDS_HANDFUL/Cost label" "$0.99"
click "Offer wall"
click "menu_popup_notification/OK"
wait "menu_popup_notification/Text[There are no offers right now. Try again a little later!]"
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
click "IAP_DIAMONDS_HANDFUL/Buy"
wait "Blocker/Understood"
wait 0.5)");
  shoot("currency_failure");
  // The store takes the money and says nothing before the next start.
  store.purchases.next({.afterRestart = true});
  play(R"(
click "Blocker/Understood"
click "IAP_DIAMONDS_HANDFUL/Buy"
wait "Blocker/Play on"
wait 0.5)");
  shoot("currency_waiting");
  play(R"(
click "Blocker/Play on"
wait no "menu_currency")");
  EXPECT_EQ(count(DiamondsID()), before);
  GameStateManager::Destroy();
  engine.scene().open(*engine.assets().find<Template>("island/scene"));
  play(fmt::format("wait \"ContextButton_Shop\"\nwait 1\nexpect \"Diamonds/Amount\" \"{}\"", before + 15));
  EXPECT_EQ(count(DiamondsID()), before + 15);
}

TEST_F(PurchasesOnIslandTest, ThePackOfAnOfferIsBoughtFromItsSticker) {
  player().info.level = 4;
  game().tryCommand(game().command<GameTokensCollect>());  // anything, so that the server has a say
  const std::int64_t before = count(DiamondsID());
  game().couponList = std::make_shared<CouponList>(0, game().couponList->toJson());  // as a server sends it
  constexpr std::int32_t starterPack = 4;
  ServerTime& end = game().couponList->coupons.at(starterPack)->validTime.end = game().getTime();
  end.addSeconds(10);
  play(R"(
wait "Sale sticker/Title label"
expect "Sale sticker/Title label" "Starter Pack"
wait 1)");
  shoot("offer_sticker");
  play(R"(
click "Sale sticker"
wait "menu_special_iap/PACK_STARTER"
wait 1)");
  shoot("offer");
  for (SpriteWidget* picture : find("PACK_STARTER")->allInChildren<SpriteWidget>()) {
    if (picture->object().name() == "Picture") EXPECT_TRUE(picture->sprite());
  }
  store.purchases.next({}, {.delay = 10});  // by then the offer has ended
  play(R"(
click "PACK_STARTER/Buy"
wait no "menu_special_iap"
expect "menu_popup_notification/Text" "*Bottle Post*"
wait 0.5)");
  shoot("offer_bought");
  EXPECT_EQ(count(DiamondsID()), before + 50);
  EXPECT_EQ(count(tuning().starterPackToken.Id()), 0);
  play(R"(
click "menu_popup_notification/OK"
wait "menu_mailbox")");
}

// Any item may stand for a bundle, not only its token.
struct BundleTest : PurchasesOnIslandTest {
  BundleTest() {
    constexpr std::int32_t starDie = 9;
    player().info.level = 8;
    game().tryCommand(game().command<GameTokensCollect>());
    game().couponList = std::make_shared<CouponList>(0, game().couponList->toJson());
    for (const std::int32_t other : {2, 3, 4}) game().couponList->coupons.erase(other);
    offer().representativeEntity = starDie;
    player().inventory.internalSetItem({starDie, 1});
    game().TokenDataUpdated();
  }
  static Offer& offer() { return *game().couponList->coupons.at(5); }
  void buy() {
    play(R"(
wait "Sale sticker/Title label"
expect "Sale sticker/Title label" "Bundle*"
wait 1
click "Sale sticker"
click "PACK_BUNDLE/Buy")");
  }
};

TEST_F(BundleTest, WhoPlaysOnHearsWhenItIsThere) {
  store.purchases.next({}, {.delay = 3});
  buy();
  play(R"(
click "Blocker/Play on"
wait no "menu_special_iap"
expect "menu_popup_notification/Text" "It is yours. Thank you!")");
}

// Its menu only closes when the player has heard what comes of it.
TEST_F(BundleTest, ItsOfferMayEndWhileItIsBought) {
  const auto endSoon = [] {
    ServerTime& end = offer().validTime.end = game().getTime();
    end.addSeconds(10);
    game().TokenDataUpdated();
  };
  endSoon();
  store.purchases.next({.failure = PurchaseFailure::declined}, {.delay = 10});
  buy();
  play(R"(
wait "Blocker/Understood"
wait 1
click "Blocker/Understood"
wait no "menu_special_iap")");

  endSoon();
  store.takesPatience = true;  // and asks
  for (const Product& product : store.products()) const_cast<Product&>(product).price = 0;
  buy();
  play(R"(
wait "menu_popup_confirmation"
wait 10
click "menu_popup_confirmation/Yes"
expect "menu_popup_notification/Text" "This offer is over."
click "menu_popup_notification/OK"
wait no "menu_special_iap")");
}

}  // namespace
}  // namespace quav
