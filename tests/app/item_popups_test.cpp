#include "app/game_fixture.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "island/popups/item_quantity_selection_popup.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/server_command.h"
#include "ui/popups/buy_materials_confirmation_script.h"
#include "ui/popups/missing_costume_script.h"
#include "ui/popups/notification_island_unlock.h"
#include "ui/popups/reward_item_popup_script.h"

namespace quav {
namespace {

class ItemPopupsTest : public MenuFixture {
 public:
  template <class Popup>
  Popup& open(const char* name) {
    return *ui->PushMenu<Popup>(name, ui->frontPopupRoot.get());
  }
  static std::string textOf(const MenuScript& popup, std::string_view path) {
    return GameFixture::textOf(*popup.object().find(path));
  }
  void shoot(const char* name) {
    run(0.8);
    GameFixture::shoot(name);
  }
  static ListedItem item(std::int32_t id, std::int64_t count) {
    return {game().getStaticData()->getItemByID(id), count};
  }
};

TEST_F(ItemPopupsTest, WhatIsMissingIsListedBetweenQuestionAndPrice) {
  auto& popup = open<BuyMaterialsConfirmationScript>("menu_popup_buy_materials");
  popup.Init("Buy these?\n{ITEMS}\nfor 5 pearls", {item(CoinsID(), 1234567), item(DiamondsID(), 1)});
  EXPECT_EQ(textOf(popup, "Text"), "Buy these?");
  EXPECT_EQ(textOf(popup, "Rows/Buy text"), "for 5 pearls");
  const auto rows = popup.object().find("Rows/Grid")->children();
  ASSERT_EQ(rows.size(), 2u);
  EXPECT_EQ(GameFixture::textOf(*rows[1]->find("Label table/Owned label")), "10") << "also when it is enough";
  EXPECT_EQ(GameFixture::textOf(*rows[1]->find("Label table/Required label")), "/1");
  EXPECT_FALSE(popup.object().find("Rows/Free currency widget")->isActive());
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
  EXPECT_TRUE(popup.object().find("Fog")->isActive());
  open<NotificationIslandUnlock>("menu_popup_notification_new").SetBackground(FogOwner::None);
  EXPECT_EQ(ui->ActiveMenus(), 1);
}

}  // namespace
}  // namespace quav
