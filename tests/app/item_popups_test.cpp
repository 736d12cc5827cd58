#include "app/game_types.h"
#include "client/game_server_state.h"
#include "commands/framework/server_command.h"
#include "engine/assets/assets.h"
#include "engine/graphics/graphics.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "foundation/content/global_lookup_manager.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/buy_materials_confirmation_script.h"
#include "ui/popups/item_quantity_selection_popup.h"
#include "ui/popups/missing_costume_script.h"
#include "ui/popups/notification_island_unlock.h"
#include "ui/popups/reward_item_popup_script.h"

namespace quav {
namespace {

// The popups as content has them, over a player who has just begun.
class ItemPopupsTest : public testing::Test {
 public:
  ItemPopupsTest() {
    registerGameTypes(engine.assets());
    GameServerState::Initialize();
    AllData::SetInstance(engine.assets().find<AllData>("catalogue/AllData"));
    game().couponList = AllData::Instance()->Coupons;
    game().gatherStaticData(17831);
    game().activePlayer = game().uiPlayer = std::make_shared<PlayerState>();

    finish(GlobalLookupManager::Instance()->Startup());
    finish(GlobalLookupManager::Instance()->UpdateDLC(17831, ""));
    engine.assets().find<Template>("menus/interface")->copy(engine.scene());
    ui = UIManager::Instance().get();
    finish(ui->startRoutine(ui->LoadHUD()));
  }
  ~ItemPopupsTest() override {
    GameServerState::Initialize();
    AllData::SetInstance(nullptr);
  }
  static GameServerState& game() { return GameServerState::Instance(); }

  void finish(const RoutineHandle& work) {
    for (int i = 0; i < 100 && work.running(); ++i) engine.frame(0.1);
    ASSERT_FALSE(work.running());
  }
  template <class Popup>
  Popup& open(const char* name) {
    return *ui->PushMenu<Popup>(name, ui->frontPopupRoot.get());
  }
  static std::string textOf(const MenuScript& popup, std::string_view path) {
    return popup.object().find(path)->require<Label>().text();
  }
  void shoot(const char* name) {
    for (int i = 0; i < 8; ++i) engine.frame(0.1);
    if (const char* folder = std::getenv("SHOTS"))
      writePng(engine.graphics().screenshot(), std::string(folder) + "/" + name + ".png");
  }
  static ListedItem item(std::int32_t id, std::int64_t count) {
    return {game().getStaticData()->getItemByID(id), count};
  }

  Engine engine{{.display = EngineOptions::Display::offscreen, .content = QUAV_CONTENT}};
  UIManager* ui = nullptr;
};

TEST_F(ItemPopupsTest, WhatIsMissingIsListedBetweenQuestionAndPrice) {
  auto& popup = open<BuyMaterialsConfirmationScript>("menu_popup_buy_materials");
  popup.Init("Buy these?\n{ITEMS}\nfor 5 pearls", {item(CoinsID(), 1234567), item(DiamondsID(), 1)});
  EXPECT_EQ(textOf(popup, "Text"), "Buy these?");
  EXPECT_EQ(textOf(popup, "Buy text"), "for 5 pearls");
  EXPECT_EQ(popup.object().find("Grid")->children().size(), 2u);
  EXPECT_FALSE(popup.object().find("Free currency widget")->isActive());
  shoot("buy");
  EXPECT_EQ(splitAtItems("All of it"), std::pair(std::string("All of it"), std::string()));
}

TEST_F(ItemPopupsTest, AQuantityStaysInItsRange) {
  auto& popup = open<ItemQuantitySelectionPopup>("menu_popup_fragment_selection");
  popup.Init(*item(CoinsID(), 0).entity, 1, 3, 2);
  popup.InitProbability(250'000'000, 50'000'000);
  int chosen = 0;
  popup.OnQuantitySelectionConfirm.subscribe(&popup, [&](const EntityStatic&, int count) { chosen = count; });
  const SceneObject& selector = *popup.object().find("Quantity selector");
  const auto& plus = selector.find("Plus button")->require<Button>();
  EXPECT_FALSE(selector.find("Minus button")->require<Button>().isUsable());
  plus.clicked();
  plus.clicked();
  EXPECT_FALSE(plus.isUsable());
  EXPECT_EQ(textOf(popup, "Probability label"), "40%");
  shoot("quantity");
  popup.ItemQuantitySelectionConfirm();
  popup.ItemQuantitySelectionConfirm();
  EXPECT_EQ(chosen, 3);
  EXPECT_EQ(ui->ActiveMenus(), 0);
}

TEST_F(ItemPopupsTest, RewardsAreShownWithoutExperienceAndCollectedOnce) {
  auto& popup = open<RewardItemPopupScript>("menu_popup_cave_rewards");
  const auto some = [](std::int32_t id, int count) { return std::make_shared<InventoryEntity>(id, count); };
  popup.Init({some(CoinsID(), 250), some(XPID(), 10), some(DiamondsID(), 2)});
  EXPECT_EQ(popup.object().find("Scroll view/Reward grid")->children().size(), 2u);
  int collected = 0;
  popup.OnConfirmed.subscribe(&popup, [&] { ++collected; });
  shoot("rewards");
  popup.CollectRewards();
  popup.CollectRewards();
  EXPECT_EQ(collected, 1);
}

TEST_F(ItemPopupsTest, AnElementWithoutAPictureClosesTheNotice) {
  auto& popup = open<NotificationIslandUnlock>("menu_popup_notification_new");
  popup.Init();
  popup.SetBackground(FogOwner::ColdIsland);
  popup.SetText("Reach level 7 to clear this fog.");
  shoot("fog");
  EXPECT_TRUE(popup.object().find("Cold")->isActive());
  open<NotificationIslandUnlock>("menu_popup_notification_new").SetBackground(FogOwner::None);
  EXPECT_EQ(ui->ActiveMenus(), 1);
}

}  // namespace
}  // namespace quav
