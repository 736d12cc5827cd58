#include <algorithm>
#include <array>

#include "app/game_fixture.h"
#include "client/local/local_data.h"
#include "client/server/server_response.h"
#include "client/sign_in/connection_status_relay.h"
#include "commands/crafting/queueing.h"
#include "commands/orders/ordering.h"
#include "engine/input/input.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/singletons/resource_cleanup.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/level_display.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/coupon_list.h"
#include "model/player/entities/monster.h"
#include "model/ports/interface_port.h"
#include "model/rules/replies/server_replies.h"
#include "ui/choosing/long_list.h"

namespace quav {
namespace {

class ShopTest : public IslandFixture {
 public:
  static void give(std::int32_t item, std::int64_t many) {
    player().inventory.internalSetItem(InventoryEntity(item, many));
  }
  // What follows a failure would only wait for what never comes.
  void play(std::string_view script) {
    if (!HasFailure()) IslandFixture::play(script);
  }
};

// Things are paid when they have found their place.
TEST_F(ShopTest, ThingsAreBoughtByDraggingThemOntoTheIsland) {
  // All that is sold is in sight, whatever else the game may have.
  constexpr std::array sold{400, 401, 412};
  for (const auto& entry : game().getStaticData()->itemsOfType(EntityType::DECORATION))
    const_cast<EntityStatic&>(*entry).storeVisible = contains(sold, entry->databaseId);
  const std::int64_t before = count(CoinsID());
  play(R"(
wait "ContextButton_Shop"
wait 0.5
click "ContextButton_Shop"
expect "menu_blade/PIPFROND/Item count" "1"
wait 1)");
  shoot("shop_monsters");
  play(R"(
click "Decoration tab"
wait 1
expect "menu_blade/PALM_TREE/Currency label" "15"
expect "menu_blade/BERRY_BONGOS/Item name" "*From level 5"
expect "menu_blade/BERRY_BONGOS/Locked name" "Berry Bongos"
expect no "menu_blade/BERRY_BONGOS/Currency label"
drag "menu_blade/PALM_TREE/Picture" by 90 0
wait 0.5
expect "menu_blade"
drag "menu_blade/PALM_TREE/Picture" to 700 130
wait no "menu_blade"
click "ContextButton_Confirm"
expect 2 "PALM_TREE")");
  EXPECT_EQ(count(CoinsID()), before - 15);
  EXPECT_EQ(timesDone("entity_buy"), 1);

  // The same by a button, for a player who has spent it all.
  give(CoinsID(), 3);
  play(R"(
wait "ContextButton_Shop"
wait 0.5
click "ContextButton_Shop"
click "menu_blade/BERRY_BONGOS"
wait 0.5
expect disabled "Buy button"
click "menu_blade/BONGO_STONES"
wait 0.5
expect "Entity name" "Bongo Stones")");
  shoot("shop_details");
  play(R"(
click "Buy button"
wait no "menu_blade"
wait 0.5
click "ContextButton_Confirm"
wait "menu_popup_buy_materials"
wait 0.5
expect no "BONGO_STONES")");
  shoot("shop_refused");
  EXPECT_EQ(timesDone("entity_buy"), 1);
}

TEST_F(ShopTest, ANewLevelIsCelebratedOnceWhatThePlayerBuysStands) {
  play(R"(
wait "ContextButton_Shop"
wait 0.5
click "ContextButton_Shop"
click "Decoration tab"
click "menu_blade/PALM_TREE")");
  LevelDisplay& display = *UIManager::Instance()->hud->level;
  game().local->playerOptions.SetUncelebrated(2, true);
  player().info.level = 2;
  display.SetXpImmediate();
  display.enableLevelUpMenu = true;
  play(R"(
click "Buy button"
wait no "menu_blade"
wait 1
expect no "menu_levelup"
click "ContextButton_Confirm"
wait "menu_levelup"
expect "PALM_TREE")");
}

// Nobody would look in the shop for a present, if that had no badge.
TEST_F(ShopTest, APresentIsNewsUntilItStands) {
  constexpr std::int32_t microphone = 422;
  const auto& news = game().local->playerOptions.newEntities;
  give(microphone, 1);
  UIManager::Instance()->hud->ItemGained(nullptr, {std::make_shared<InventoryEntity>(microphone, 1)});
  EXPECT_EQ(news.size(), 1u);
  play(R"(
wait "ContextButton_Shop/New items"
wait 0.5)");
  const auto areaOf = [this](std::string_view part) {
    return Onlooker(engine).look(*find("ContextButton_Shop")->find(part)).area;
  };
  EXPECT_LT(areaOf("New items/Badge").right(), areaOf("Backing/Icon").center().x) << "it hides the picture";
  play(R"(
click "ContextButton_Shop"
expect "Decoration tab" "1"
click "Decoration tab"
click "menu_blade/SHELL_MICROPHONE"
click "Buy button"
wait no "menu_blade"
wait 0.5
click "ContextButton_Confirm"
expect "SHELL_MICROPHONE")");
  EXPECT_TRUE(news.empty());
}

// What can only be won would keep its mark for ever.
TEST_F(ShopTest, LevelsMarkWhatTheyBringToTheShop) {
  player().info.level = 16;
  UIManager::Instance()->hud->level->TweenXp();
  run(10);
  const auto& news = game().local->playerOptions.newEntities;
  EXPECT_FALSE(news.empty());
  for (const EntityStatic* entry : news) EXPECT_FALSE(entry->isLocked) << entry->entityName;
}

TEST_F(ShopTest, ItOpensOnWhatWasSeenLastWhateverIsNew) {
  constexpr std::int32_t ribbons = 402;
  game().local->playerOptions.SetEntityNew(*findDefinition<EntityStatic>(ribbons), true);
  play(R"(
wait "ContextButton_Shop"
wait 0.5
click "ContextButton_Shop"
expect "menu_blade/PIPFROND"
click "Decoration tab"
expect "menu_blade/PALM_TREE"
click "menu_blade/Close"
wait no "menu_blade"
wait 0.5
click "ContextButton_Shop"
expect "menu_blade/PALM_TREE")");
}

TEST_F(ShopTest, ItsPicturesDoNotStayInMemory) {
  ResourceCleanup::Instance()->touch();  // as the start does
  constexpr std::int32_t ribbons = 402;
  play(R"(
wait "ContextButton_Shop"
wait 0.5
click "ContextButton_Shop"
click "Decoration tab"
wait 1)");
  const std::weak_ptr<Sprite> picture =
      engine.assets().find<Sprite>(findDefinition<EntityStatic>(ribbons)->IconRef.guid);
  play(R"(
click "menu_blade/Close"
wait no "menu_blade")");
  EXPECT_FALSE(picture.expired());
  for (int i = 0; i < 20; ++i) step(1);
  EXPECT_TRUE(picture.expired());
}

TEST_F(ShopTest, TheVaultShowsItsStacksAndLetsThemGo) {
  constexpr std::int32_t coconuts = 51;
  give(coconuts, 21);
  const std::int64_t before = count(CoinsID());
  play(R"(
click "VAULT"
wait "menu_vault"
wait 0.5
expect "vault_entry_bonk coconut_0/Count label" "10"
expect "vault_entry_bonk coconut_2/Count label" "1"
expect disabled "ContextButton_Vault_Trash"
click "vault_entry_bonk coconut_1"
expect "menu_vault/Item name" "Bonk Coconut"
wait 0.5)");
  shoot("vault");
  play(R"(
click "ContextButton_Vault_Trash"
expect no "Reward quantity"
expect disabled "menu_popup_trash_item/Confirm"
click "Quantity input"
text 7
key enter
expect "Reward quantity"
wait 0.3)");
  shoot("vault_trash");
  play(R"(
click "menu_popup_trash_item/Confirm"
wait no "menu_popup_trash_item"
expect "vault_entry_bonk coconut_1/Count label" "4"
expect no "vault_entry_bonk coconut_2"
wait 2)");
  EXPECT_EQ(count(coconuts), 14);
  EXPECT_GT(count(CoinsID()), before);

  // However many a server sends, the vault can be opened.
  play(R"(
click "menu_vault/Close"
wait no "menu_vault")");
  give(coconuts, 3'000'000'000);
  play(R"(
click "VAULT"
wait "menu_vault"
expect "vault_entry_bonk coconut_0/Count label" "10")");
}

// What does not fit in leads to the vault.
TEST_F(ShopTest, AFullVaultTakesNothingMore) {
  constexpr std::int32_t farm = 320, growMango = 1100, mangoes = 50, coconuts = 51;
  constexpr std::int64_t stack = 10;
  give(mangoes, stack);  // another one would begin a new one
  game().tryCommand(game().command<GameCraftQueueAdd>(first(farm).InstanceId(), growMango));
  engine.passTime(60'000);
  run(1.5);
  EXPECT_TRUE(hasNews(farm));
  give(coconuts, 1000);
  run(1.5);
  EXPECT_FALSE(hasNews(farm)) << "nobody can take it";
  play(R"(
click "FARM"
wait "menu_popup_no_space"
wait 0.5)");
  shoot("vault_full");
  play(R"(
click "To vault"
wait "menu_vault"
wait 0.5)");
  shoot("vault_overflowing");
  EXPECT_EQ(count(mangoes), stack);
}

TEST_F(ShopTest, ASaleAnnouncesItselfAndLowersPrices) {
  constexpr std::int32_t decoratorsDay = 3;
  Offer& offer = *game().couponList->coupons.at(decoratorsDay);
  offer.validTime = {game().getTime(), ServerTime(game().getTime().getLong() + 3 * millisPerHour)};
  game().TokenDataUpdated();
  play(R"(
wait "Sale sticker"
expect "Sale sticker/Title label" "Decorator's Day"
wait 1)");
  shoot("sale");
  play(R"(
click "ContextButton_Shop"
wait 0.5)");
  // Where the hint will be, there is nothing yet but the island, which closes the shop.
  engine.input().play(InputScript::parse("at 0 click 606 640", "player"));
  run(0.5);
  play(R"(
wait no "menu_blade"
click "ContextButton_Shop"
wait 0.5
click "Decoration tab"
wait 1
expect "menu_blade/Hint"
expect "menu_blade/PALM_TREE/Sale label" "50% off"
expect "menu_blade/PALM_TREE/Currency label" "7")");
  shoot("sale_shop");

  // The server may replace the player at any moment, wherever they are in the list.
  auto& list = *find("menu_blade")->getInChildren<LongList>()->object().getInParents<ScrollView>();
  list.setScrolled({0, 1});
  game().setPlayer(player().deepCopy());
  GameStateManager::Instance().SyncPlayerState();
  run(1.5);
  EXPECT_GT(list.scrolled().y, 0.9f);
  list.setScrolled({0, 0});
  run(0.1);
  play(R"(
expect "menu_blade/PALM_TREE/Currency label" "7"
click "menu_blade/PALM_TREE"
wait 0.5
click "Buy button"
wait no "menu_blade"
wait 0.5)");

  // A price that was shown is kept, or nothing is bought.
  const std::int64_t coins = count(CoinsID());
  const ServerTime end = std::exchange(offer.validTime.end, game().getTime());
  run(1);
  play(R"(
click "ContextButton_Confirm"
expect "menu_popup_notification/Text" "*over*15 Shells*"
wait 0.5)");
  shoot("sale_over");
  play(R"(
click "menu_popup_notification/OK"
wait no "menu_popup_notification"
expect 1 "PALM_TREE")");
  EXPECT_EQ(count(CoinsID()), coins);
  offer.validTime.end = end;

  // It has ended, though it would always be shown.
  offer.showAlways = true;
  game().TokenDataUpdated();
  run(1);
  const auto& sticker = find("Sale sticker")->require<TweenPosition>();
  EXPECT_TRUE(sticker.isForward());
  offer.validTime.end = game().getTime();
  run(0.2);
  for (int i = 0; i < 60; ++i, run(frame)) ASSERT_FALSE(sticker.isForward());

  // The piggy bank tells when there is a good deal more in it.
  const std::int32_t piggybankCoins = tuning().piggybankCoin.Id();
  give(piggybankCoins, 25'000'000);
  InterfacePort::current().showGained({piggybankCoins, 25'000'000});
  play(R"(
expect "Piggybank status/Capacity label" "25"
wait 1)");
  shoot("piggybank");
  play("wait no \"Piggybank status\"");

  // Buttons without a word explain themselves to a finger that rests.
  engine.input().play(InputScript::parse("at 0 click 104 38 for 1", "player"));
  run(0.6);
  ASSERT_TRUE(find("Info frame"));
  EXPECT_EQ(textOf(*find("Info frame")->find("Label")), "Achievements");
  shoot("info_frame");
  run(0.8);
  EXPECT_FALSE(find("Info frame"));

  // The eye is small, and so it hears what comes down beside it.
  const HUDScript& hud = *UIManager::Instance()->hud;
  for (const bool isOn : {true, false}) {
    engine.input().play(InputScript::parse("at 0 click 40 78", "player"));
    run(1);
    EXPECT_EQ(hud.ViewModeEnabled(), isOn);
  }

  // A lost connection has its sign, which turns green before it goes.
  using enum ConnectionStatusRelay::Status;
  const auto& connection = find("Connection")->require<ConnectionStatusRelay>();
  const SpriteWidget& sign = find("Wifi backing")->require<SpriteWidget>();
  const auto size = [&] { return sign.object().transform().scale().x; };
  EXPECT_EQ(size(), 0);
  connection.ConnectionStatusChanged(GOOD, WARNING);
  run(0.2);
  EXPECT_TRUE(size() > 0 && size() < 1) << "it grows as it comes";
  run(0.3);
  EXPECT_EQ(size(), 1);
  shoot("connection_lost");
  connection.ConnectionStatusChanged(WARNING, GOOD);
  run(0.5);
  EXPECT_TRUE(size() == 1 && sign.color().g > sign.color().r);
  run(1);
  EXPECT_EQ(size(), 0);

  // Another sale doubles what is learnt from wishes.
  constexpr std::int32_t doubleApplause = 2;
  const auto feeding =
      game().command<GameOrderComplete>(getPlayerMonsters(player(), coreIslandId()).at(0)->instanceId);
  const auto learnt = [&] { return feeding->reward(player()).at(0)->count; };
  const std::int64_t usual = learnt();
  game().couponList->coupons.at(doubleApplause)->validTime = {
      game().getTime(), ServerTime(game().getTime().getLong() + millisPerHour)};
  game().applyBestOffer(*feeding);
  EXPECT_EQ(learnt(), 2 * usual);
}

TEST_F(ShopTest, WhatTheServerPutsOnSaleIsAnnouncedAtOnceAndGoesOnWithItsNextList) {
  const auto& sticker = find("Sale sticker")->require<TweenPosition>();
  for (int list = 1; list <= 2; ++list) {
    EXPECT_EQ(sticker.isForward(), list > 1);
    const auto answer = std::make_shared<ResponseCouponData>();
    answer->couponList = std::make_shared<CouponList>(0, game().couponList->toJson());
    Offer& decoratorsDay = *answer->couponList->coupons.at(3);
    decoratorsDay.showAlways = true;
    decoratorsDay.validTime = {game().getTime(), ServerTime(game().getTime().getLong() + millisPerHour)};
    handleServerResponse(game(), writeResponses({answer}).toString().value());
    run(15);
    EXPECT_TRUE(sticker.isForward());
  }
}

}  // namespace
}  // namespace quav
