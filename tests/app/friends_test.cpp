#include "app/game_fixture.h"
#include "menus/social/portrait_select_menu.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/portrait_static.h"
#include "model/player/friend.h"

namespace quav {
namespace {

using PortraitTest = MenuFixture;

TEST_F(PortraitTest, ThePlayerChoosesAmongThoseOfMonstersThatThePlayerHas) {
  GameServerState::disableServer = true;
  constexpr std::int32_t pipfrond = 451, bombu = 452;
  const auto& portraits = game().getStaticData()->portraits;
  player().inventory.internalSetItem({portraits.Get(pipfrond)->RequiredEntity.Id(), 1});
  player().inventory.internalSetItem({portraits.Get(bombu)->RequiredEntity.Id(), 1});
  player().info.displayImage = "db:452";
  Friend self;
  self.displayName = "Ada";

  const auto open = [&] {
    auto* menu = ui->PushMenu<PortraitSelectMenu>("menu_portrait_select");
    menu->Init(self);
    return menu;
  };
  std::vector<std::int32_t> changes;
  open()->PortraitChanged.subscribe(
      &engine, [&](const PortraitStatic& chosen) { changes.push_back(chosen.databaseId); });
  play(R"(
expect "PORTRAIT_PIPFROND"
expect no "PORTRAIT_LUMI"
expect "PORTRAIT_BOMBU/Check sprite"
expect no "PORTRAIT_PALM/Check sprite"
wait 0.5)");
  shoot("portraits");
  play(R"(
click "PORTRAIT_PIPFROND"
expect "PORTRAIT_PIPFROND/Check sprite"
expect no "PORTRAIT_BOMBU/Check sprite"
click "Confirm"
wait no "menu_portrait_select")");
  EXPECT_EQ(changes, std::vector{pipfrond});
  EXPECT_EQ(player().info.displayImage, "db:451");

  // Who changes nothing keeps it; who has a portrait no more begins with the one of all.
  player().inventory.internalSetItem({portraits.Get(pipfrond)->RequiredEntity.Id(), 0});
  open();
  play(R"(
expect "PORTRAIT_PALM/Check sprite"
expect no "PORTRAIT_PIPFROND"
click "menu_portrait_select/Close"
wait no "menu_portrait_select")");
  EXPECT_EQ(player().info.displayImage, "db:451");
}

TEST(PortraitOrderTest, ShortNamesComeFirstAndSpecialOnesLast) {
  const auto order = [](const char* first, const char* second) {
    PortraitStatic a, b;
    a.setName(first);
    b.setName(second);
    return PortraitSelectMenu::PortraitSort(&a, &b);
  };
  EXPECT_LT(order("portrait_2", "portrait_10"), 0);
  EXPECT_LT(order("portrait_10_x", "portrait_P1"), 0);
  EXPECT_LT(order("portrait_ab", "portrait_ac"), 0);
  EXPECT_EQ(order("portrait_2", "portrait_2"), 0);
}

}  // namespace
}  // namespace quav
