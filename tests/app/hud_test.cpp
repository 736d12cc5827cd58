#include "app/game_fixture.h"
#include "client/local/local_data.h"
#include "engine/graphics/camera.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/ui_root.h"
#include "island/overlay/monster_level_bar.h"
#include "menus/context/context_bar_button_script.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/collected_item.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/level_display.h"
#include "menus/hud/vault_status_script.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/monster.h"
#include "model/rules/levels.h"
#include "ui/actions/player_action.h"

namespace quav {
namespace {

struct PractiseCommand : Command<9901, "practise"> {
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState& player, MetricsData&) override {
    player.addItem(PlayerState::InventoryType::Default, XPID(), 2);
  }
};

class HudTest : public MenuFixture {
 public:
  HudTest() : hud(ui->hud.get()), bar(hud->contextbar_.get()) {
    hud->SyncXPAndCurrencies();
    run(1.2);
  }

  std::string text(std::string_view counter) { return textOf(*find(counter)->find("Amount")); }
  static InventoryEntityPtr some(std::int32_t id, std::int64_t count) {
    return std::make_shared<InventoryEntity>(id, count);
  }
  std::shared_ptr<const ContextStatic> context(const std::string& name) {
    return engine.assets().find<ContextStatic>("hud/contexts/" + name);
  }
  const ContextBarButtonScript* button(const char* name) const {
    const SceneObject* found = bar->GetButtonObject(name);
    return found ? found->get<ContextBarButtonScript>() : nullptr;
  }

  HUDScript* hud;
  ContextBarScript* bar;
};

TEST_F(HudTest, CountersTakeLongerForMoreAndEndOnTheLastNumber) {
  hud->SetCoins(0);
  run(0.3);
  hud->SetCoins(5000);
  run(0.5);
  EXPECT_NE(text("Coins"), "5,000");
  run(0.7);
  EXPECT_EQ(text("Coins"), "5,000");
  hud->SetCoins(1000);
  run(0.2);
  hud->SetCoins(10);
  run(0.3);
  EXPECT_EQ(text("Coins"), "10");
}

TEST_F(HudTest, ExperienceFillsOneLevelAfterAnother) {
  const auto& bar = find("Xp bar")->require<ProgressBar>();
  const auto& label = find("Level label")->require<Label>();
  EXPECT_EQ(label.text(), "1");
  // A part that sums of small steps miss.
  player().info.level = 3;
  player().inventory.internalSetItem(*some(XPID(), xpToLevel(player()) / 3));
  const float part =
      static_cast<float>(player().inventory.count(XPID())) / static_cast<float>(xpToLevel(player()));
  hud->TweenXp();
  run(0.3);
  EXPECT_EQ(label.text(), "1");
  run(0.3);
  EXPECT_EQ(label.text(), "2");
  run(0.6);
  EXPECT_EQ(label.text(), "3");
  run(1.2);
  EXPECT_EQ(bar.value(), part);

  // Also when the one who acts shows what it brings in another way.
  game().commandClasses.add<PractiseCommand>();
  ASSERT_TRUE(act<PractiseCommand>({.showsGains = false}));
  run(1.2);
  EXPECT_EQ(textOf(*find("Xp label")),
            fmt::format("{} / {}", player().inventory.count(XPID()), xpToLevel(player())));

  player().info.level = tuning().maxPlayerLevel;
  hud->level->SetXpImmediate();
  EXPECT_EQ(label.text(), "MAX");
  EXPECT_EQ(bar.value(), 0);
}

TEST_F(HudTest, ALevelBarRunsToWhatTheMonsterHas) {
  const auto monster = std::make_shared<Monster>(200, 1);
  auto& view = engine.scene().create("Monster").add<UIGameEntity>();
  view.setInstanceItem(monster);
  auto& bar = engine.assets()
                  .find<Template>("hud/monster_level_bar")
                  ->copy(engine.scene())
                  .require<MonsterLevelBar>();
  const auto& level = bar.object().find("Star/Level label")->require<Label>();
  const auto& own = bar.object().find("Progress bar")->require<ProgressBar>();
  const auto& ahead = bar.object().find("Leading fill")->require<ProgressBar>();
  bar.Init(view, false, false);
  EXPECT_EQ(level.text(), "1");
  const std::int32_t needed = monster->nextLevel();
  bar.UpdateLeadingProgress(needed + 1);
  run(1.2);
  EXPECT_EQ(level.text(), "2");
  EXPECT_EQ(own.value(), 0);
  EXPECT_GT(ahead.value(), 0);
  bar.UpdateLeadingProgress(0);
  monster->xp = needed / 2;
  bar.UpdateProgress();
  run(1.8);
  EXPECT_EQ(level.text(), "1");
  EXPECT_FLOAT_EQ(own.value(), static_cast<float>(monster->xp) / static_cast<float>(needed));
  EXPECT_EQ(own.value(), ahead.value());
  bar.fadeOut();
  run(0.5);
  EXPECT_FALSE(find("Level bar"));
}

TEST_F(HudTest, GainsAreToldAtOnceAndCountedWhenTheyLand) {
  std::vector<std::size_t> told;
  hud->ItemQuantityModified.subscribe(
      hud, [&](const InventoryEntityList& items) { told.push_back(items.size()); });
  const auto gain = [&] {
    player().addItem(PlayerState::InventoryType::Default, CoinsID(), 100);
    return hud->ItemGained(&engine.scene().create("Monster"),
                           {some(CoinsID(), 1), some(DiamondsID(), 5), some(XPID(), 3)});
  };
  const std::string before = text("Coins");
  const auto flying = gain();
  EXPECT_EQ(told, std::vector<std::size_t>{3});
  EXPECT_TRUE(flying[0] && flying[1] && !flying[2]);
  EXPECT_EQ(engine.scene().all<CollectedItem>().size(), 2u);
  run(0.4);
  EXPECT_EQ(text("Coins"), before);
  run(2);
  EXPECT_EQ(text("Coins"), std::to_string(player().inventory.count(CoinsID())));
  EXPECT_TRUE(engine.scene().all<CollectedItem>().empty());

  // Nobody sees the rest of the way when another island comes.
  gain();
  GameStateManager::Instance().OnIslandLoadBegin();
  EXPECT_TRUE(engine.scene().all<CollectedItem>().empty());
  run(1.2);
  EXPECT_EQ(text("Coins"), std::to_string(player().inventory.count(CoinsID())));
}

TEST_F(HudTest, TheVaultsCountOnlyRisesWhileGainsSetOutOneAfterAnother) {
  constexpr std::int32_t plank = 80, brick = 81;
  for (const std::int32_t item : {plank, brick})
    player().addItem(PlayerState::InventoryType::Default, item, 1);
  const std::int32_t all = vaultCapacity().used;
  std::vector<std::string> counts;
  const auto look = [&](int frames) {
    while (frames-- > 0) {
      run(0.1);
      const std::string count = textOf(*find("Vault status")->find("Capacity label"));
      if (counts.empty() || counts.back() != count) counts.push_back(count);
    }
  };
  for (const std::int32_t item : {plank, brick}) {
    hud->ItemGained(&engine.scene().create("Cave"), {some(item, 1)});
    look(2);
  }
  look(10);
  const auto told = [](std::int32_t used) { return fmt::format("{} / {}", used, vaultCapacity().capacity); };
  EXPECT_EQ(counts, (std::vector{told(all - 1), told(all)}));
}

TEST_F(HudTest, TheVaultWarnsBeforeItIsFull) {
  using Room = VaultCapacity::Room;
  const std::pair<int, Room> cases[] = {
      {80, Room::plenty}, {81, Room::little}, {95, Room::little}, {96, Room::none}};
  for (const auto& [used, room] : cases) EXPECT_EQ((VaultCapacity{used, 100}.room()), room) << used;
}

TEST_F(HudTest, TheContextBarBuildsOnlyTheLastContextThatWasQueued) {
  bar->Enable();
  bar->QueueContext(context("island"));
  run(1);
  ASSERT_TRUE(button("ContextButton_Shop"));
  bar->QueueContext(context("moving"));
  bar->QueueContext(context("friend"));
  bar->SetButtonEnabled("ContextButton_Home", false);
  EXPECT_TRUE(button("ContextButton_Shop"));
  run(1);
  EXPECT_FALSE(button("ContextButton_Shop"));
  EXPECT_FALSE(button("ContextButton_Confirm"));
  ASSERT_TRUE(button("ContextButton_Home"));
  EXPECT_FALSE(button("ContextButton_Home")->Enabled());

  // Without a selection there is nothing to offer for one.
  bar->QueueContext(context("monster"));
  run(1);
  EXPECT_EQ(bar->QueuedContext(), context("monster"));
  bar->QueueContext(context("friend"));  // whose buttons are still there
  run(1);
  EXPECT_EQ(bar->QueuedContext(), nullptr);
  EXPECT_EQ(bar->object().transform().position().x, 0);
}

TEST_F(HudTest, WhereTheContextBarHidesButtonsTheIslandIsTouched) {
  bar->Enable();
  bar->QueueContext(context("island"));
  run(1);
  bar->Expand(false);
  run(1);
  const auto isTouched = [&](const char* name) {
    const Camera& camera = ui->object().getInParents<UiRoot>()->camera();
    const SceneObject& button = *bar->GetButtonObject(name)->find("Backing");
    return ui->HUDElementTouched(Vec2(camera.worldToScreen(button.transform().worldPosition())));
  };
  EXPECT_TRUE(isTouched("ContextButton_Options"));
  bar->Contract(false);
  run(1);
  EXPECT_FALSE(isTouched("ContextButton_Options"));
  EXPECT_TRUE(isTouched("ContextButton_Shop"));
}

TEST_F(HudTest, ADisabledContextBarChangesOutOfSight) {
  const float home = bar->object().transform().position().x;
  bar->QueueContext(context("island"));
  EXPECT_TRUE(button("ContextButton_Shop"));
  run(1);
  EXPECT_EQ(bar->object().transform().position().x, home);
  bar->Enable();
  run(1);
  EXPECT_EQ(bar->object().transform().position().x, 0);
}

TEST_F(HudTest, APressIsLostWhileTheBarMoves) {
  std::vector<std::string> pressed;
  bar->ContextButtonClicked.subscribe(bar,
                                      [&](const ContextButtonStatic& one) { pressed.push_back(one.name()); });
  bar->Enable();
  bar->QueueContext(context("moving"));
  run(1);
  bar->Hide();
  bar->GetButtonObject("ContextButton_Flip")->send("OnClick");
  EXPECT_TRUE(pressed.empty());
  bar->Show();
  run(1);
  bar->GetButtonObject("ContextButton_Flip")->send("OnClick");
  EXPECT_EQ(pressed, std::vector<std::string>{"ContextButton_Flip"});
}

}  // namespace
}  // namespace quav
