#pragma once

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <regex>
#include <string>
#include <thread>

#include "app/game_types.h"
#include "base/containers.h"
#include "base/culture.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "client/server/command_sender.h"
#include "client/server/server_addresses.h"
#include "client/server/server_session.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/play/onlooker.h"
#include "engine/play/play.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/content/global_lookup_manager.h"
#include "foundation/input/input_manager.h"
#include "foundation/log/output.h"
#include "island/entities/ui_game_entity.h"
#include "island/entities/ui_hidden_object.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/level_display.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/game/server_command.h"
#include "model/game/validation_code.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/placement.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"
#include "ui/core/ui_manager.h"

namespace quav {

// The game with its whole content, without a server. The SHOTS folder, if there is one, gets its pictures, as
// docs/menus.md says. It keeps nothing unless it is given a folder. Its calendar goes with its frames, from
// today on for who meets a server.
class GameFixture : public testing::Test {
 public:
  explicit GameFixture(const std::filesystem::path& data = {}, bool meetsServer = false)
      : engine{{.display = EngineOptions::Display::offscreen,
                .sound = EngineOptions::Sound::mixed,
                .size = {1280, 720},
                .content = QUAV_CONTENT,
                .data = data,
                .simulatedSince = meetsServer ? SystemClock().calendarMillis() : noonOfJuly}} {
    engine.graphics().expectPictures(std::getenv("SHOTS") != nullptr);
    registerGameTypes(engine.assets());
    Output::LoadTagSettings();  // as the game does
    GameServerState::Initialize();
  }
  ~GameFixture() override {
    GameServerState::Initialize();
    AllData::SetInstance(nullptr);
    Culture::setCurrent("");  // whatever language was chosen
  }

  static GameServerState& game() { return GameServerState::Instance(); }
  static PlayerState& player() { return *game().activePlayer; }
  static std::int64_t count(std::int32_t item) { return player().inventory.count(item); }

  // A frame. A server answers in real time, and takes longer on a busy machine: the game's time waits for it.
  void step(double seconds) {
    engine.frame(seconds);
    while (GameServerState::InstanceExists() && (game().session->isAsking() || game().sender->isBusy())) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      engine.frame(0);
    }
  }
  void run(double seconds) {
    for (double time = 0; time < seconds; time += frame) step(frame);
  }
  void finish(const RoutineHandle& work) {
    for (int i = 0; i < 100 && work.running(); ++i) engine.frame(0.1);
    ASSERT_FALSE(work.running());
  }
  // As in docs/plays.md. Texts are compared in English only.
  void play(std::string_view script) {
    static const std::regex text(R"re((expect "[^"]*") "[^"]*")re");
    std::string spoken(script);
    if (VykLocalization::CurrentLanguage() != "en") spoken = std::regex_replace(spoken, text, "$1");
    Play play(engine, spoken, "player");
    for (play.start(); !play.isOver();) step(0.1);
    ASSERT_EQ(play.failure(), "");
  }

  SceneObject* find(std::string_view name) { return engine.scene().find(name); }
  // Where a line of a play touches it; none while it cannot be seen.
  std::string placeOf(const SceneObject& thing) {
    const auto sight = Onlooker(engine).look(thing);
    const Vec2 middle = sight.area.center();
    return sight.hidden.empty() ? fmt::format("{:.0f} {:.0f}", middle.x, middle.y) : "";
  }
  // Two things, or one with a double click, before a play would look again. Pauses are in seconds.
  void clickTwice(std::string_view first, std::string_view second, double pause = 0.15) {
    const std::string script = fmt::format("click {}\nwait {}\nclick {}\nwait 1", placeOf(*find(first)),
                                           pause, placeOf(*find(second)));
    EXPECT_EQ(Play(engine, script, "player").finish(1 / 60.0), "");
  }
  static std::string textOf(const SceneObject& object) { return object.require<Label>().text(); }
  void shoot(std::string_view name) {
    const char* folder = std::getenv("SHOTS");
    if (!folder) return;
    const Screen screen = engine.input().screen();
    for (const char* shape : {"phone", "tablet", "wide"}) {
      resizeScreen(engine, shape);
      for (int i = 0; i < 3; ++i) engine.frame(0);  // until everything has found its place
      writePng(engine.graphics().screenshot(), fmt::format("{}/{}.{}.png", folder, name, shape));
    }
    engine.input().resizeScreen(screen.size);
    engine.input().setScreen(screen);
  }

  static constexpr double frame = 0.05;
  static constexpr std::int64_t noonOfJuly = 1'751'371'200'000;
  Engine engine;
};

// The whole game as a new player starts it, without a server.
class NewcomerFixture : public GameFixture {
 public:
  NewcomerFixture() {
    GameServerState::disableServer = true;
    VykAuth::install();
    InputManager::Initialize();
    engine.scene().open(*engine.assets().find<Template>("MainGame/scene"));
  }
  // All views are made anew, and the tutorial looks where the player is, as after a start.
  void sync() {
    game().setPlayer(player().deepCopy());
    GameStateManager::Instance().SyncPlayerState();
    run(2.5);
  }
};

// HUD and menus over a player who has just begun, and no island.
class MenuFixture : public GameFixture {
 public:
  MenuFixture() {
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

  UIManager* ui = nullptr;
};

// The home island of a new player, without a server unless one is named.
class IslandFixture : public GameFixture {
 public:
  explicit IslandFixture(const std::string& server = "", const std::filesystem::path& data = {})
      : GameFixture(data, !server.empty()) {
    GameServerState::disableServer = server.empty();
    if (!server.empty()) {
      VykAuth::install();
      overrideServerAddress(server);
    }
    InputManager::Initialize();
    engine.scene().open(*engine.assets().find<Template>("island/scene"));
    const auto isLoaded = [] {
      const auto& grid = GameStateManager::Instance().grid;
      return grid && grid->GridEntitiesLoaded;
    };
    for (int i = 0; i < 1000 && !isLoaded(); ++i) step(frame);
    EXPECT_TRUE(isLoaded());
    // Tests give levels to the player, and would have to close a popup for each.
    UIManager::Instance()->hud->level->enableLevelUpMenu = false;
    GameStateManager::Instance().showNewMailNotification = false;
    // Nor does any feature explain itself.
    const std::vector<QuestPtr> quests = player().activeQuests;
    for (const QuestPtr& quest : quests) {
      if (quest->getDatabaseID() > QuestManagerBase::LAST_TUTORIAL_QUEST_ID &&
          contains(quest->Events(), QuestEventName::TUTORIAL_COMPLETE))
        game().getQuestManager().collectQuest(player(), quest);
    }
    game().CommandExecuted.subscribe(
        &engine, [this](const ServerCommand& command) { ++done_[command.inner().commandName()]; });
  }

  // How often a command has run since the island was there, by its name in the log.
  int timesDone(const std::string& command) const {
    const auto found = done_.find(command);
    return found == done_.end() ? 0 : found->second;
  }

  static Grid& grid() { return *GameStateManager::Instance().grid; }
  // Of what the catalogue calls so.
  UIGameEntity& first(std::int32_t entry) {
    for (UIGameEntity* view : grid().all<UIGameEntity>()) {
      if (view->EntityId() == entry) return *view;
    }
    throw NotFoundError(fmt::format("there is no {}", entry));
  }

  // Whether an icon over it says that something waits there.
  bool hasNews(std::int32_t entry) {
    const Ref<SceneObject>& icon = first(entry).notificationIcon();
    return icon && icon->getInChildren<SpriteRenderer>()->enabled();
  }

  // On the first free place of an island's first grid.
  static std::shared_ptr<WorldEntity> put(std::int32_t entry, std::int32_t island) {
    const auto* definition = findDefinition<EntityStatic>(entry);
    const auto made = improvedCreateEntityInstanceFromStatic(player(), *definition, 0, 1, 1);
    for (int cell = 0; cell < 400; ++cell) {
      const int x = cell % 20, y = cell / 20;
      if (canPlaceItem(player(), definition, island, 0, x, y, false) != ValidationCode::SUCCESS) continue;
      made->internalSetPosition(island, 0, x, y, false);
      player().addInstanceItem(made);
      return made;
    }
    throw NotFoundError("there is no room");
  }

  // For an hour, and for that kind of monster.
  static void openRift(std::int32_t monster) {
    RiftScheduleInstance opening;
    opening.id = "now";
    opening.monsters = {monster};
    opening.islands = {coreIslandId()};
    opening.eventStartTimes = {{game().getTime(), ServerTime(game().getTime().getLong() + millisPerHour)}};
    Schedules::Instance()->Init(
        {}, {}, JsonObjectBuilder().add("rs", JsonArrayBuilder().add(opening.toJson())).build());
  }

  // With the land that opens by then.
  void reach(std::int32_t level) {
    player().info.level = level;
    run(0.2);
    GameStateManager::Instance().SyncPlayerState();
    game().local->playerOptions.uncelebratedLevels.clear();
    run(2.5);
  }
  // The server sends the player anew; a visit goes on.
  void sync() {
    const auto friendShown = game().isVisiting() ? game().uiPlayer : nullptr;
    game().setPlayer(player().deepCopy());
    if (friendShown) game().uiPlayer = friendShown;
    GameStateManager::Instance().SyncPlayerState();
    run(2.5);
  }
  // Every thing of the player has one view, on its cell; there is no other.
  void expectOneViewEach() {
    const auto items = game().activePlayer->getIslandItems(coreIslandId());
    std::size_t shown = 0;
    for (const auto& item : items) {
      if (!grid().chunk(item->gridId)) continue;
      ++shown;
      const UIGameEntity* view = grid().view(item->instanceId);
      ASSERT_TRUE(view && view->GridObj()) << item->staticData.Id();
      EXPECT_EQ(view->GridObj()->cell, IVec2(item->x, item->y));
    }
    EXPECT_EQ(grid().all<UIGameEntity>().size() - grid().all<UIHiddenObject>().size(), shown);
  }

 private:
  std::map<std::string, int> done_;
};

}  // namespace quav
