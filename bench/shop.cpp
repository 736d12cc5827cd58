// A shop of 1,500 decorations over the home island: how long it takes to open, and what a frame costs while
// it scrolls, beside a list that has all of its rows at once.
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <functional>

#include "app/game_types.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "foundation/input/input_manager.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/blade_menu_script.h"
#include "menus/store/shop_items.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/game_static_state.h"
#include "ui/core/ui_manager.h"

using namespace quav;

namespace {

double milliseconds(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The median and the slowest of 200 frames.
struct Frames {
  double usual, slowest;
};
Frames measure(Engine& engine, const std::function<void()>& before) {
  std::vector<double> times;
  for (int i = 0; i < 200; ++i) {
    times.push_back(milliseconds([&] {
      before();
      engine.frame(1.0 / 60);
    }));
  }
  std::ranges::sort(times);
  return {times[times.size() / 2], times.back()};
}

}  // namespace

int main(int, char** arguments) {
  GameServerState::disableServer = true;
  Engine engine{
      {.display = EngineOptions::Display::offscreen,
       .size = {1280, 720},
       .content = std::string(arguments[0]).substr(0, std::string(arguments[0]).rfind('/')) + "/../content"}};
  registerGameTypes(engine.assets());
  InputManager::Initialize();
  engine.scene().open(*engine.assets().find<Template>("island/scene"));
  while (!GameStateManager::Instance().grid || !GameStateManager::Instance().grid->GridEntitiesLoaded)
    engine.frame(0.05);

  GameServerState& game = GameServerState::Instance();
  const DecorationStatic& palm = *game.getStaticData()->decoration(400);
  for (int id = 100'000; game.getStaticData()->itemsOfType(EntityType::DECORATION).size() < 1500; ++id) {
    auto another = std::make_shared<DecorationStatic>();
    another->databaseId = id;
    another->entityName = palm.entityName;
    another->cost = palm.cost;
    another->IconRef = palm.IconRef;
    game.getStaticData()->addEntity(another);
  }
  game.local->playerOptions.lastViewedEntityType = EntityType::DECORATION;

  const auto manager = UIManager::Instance();
  for (int i = 0; i < 60; ++i) engine.frame(1.0 / 60);
  const Frames island = measure(engine, [] {});

  BladeMenuScript* shop = nullptr;
  const double opening = milliseconds([&] {
    shop = manager->PushMenu<BladeMenuScript>("menu_blade");
    shop->Init();
    engine.frame(1.0 / 60);
  });
  for (int i = 0; i < 60; ++i) engine.frame(1.0 / 60);
  auto& view = *shop->object().getInChildren<ScrollView>();
  const Frames scrolling = measure(engine, [&] { view.moveBy({0, 40}); });
  shop->CloseMenu();
  for (int i = 0; i < 30; ++i) engine.frame(1.0 / 60);

  // The same rows, all of them.
  SceneObject& list =
      engine.assets().find<Template>("ui/scroll_list")->copy(engine.scene(), &manager->object());
  auto& plain = *list.getInChildren<ScrollView>();
  const auto row = engine.assets().find<Template>("menus/blade_entry");
  const double filling = milliseconds([&] {
    auto& grid = *plain.object().getInChildren<Layout>();
    for (const ShopItem& item : shopItems(EntityType::DECORATION))
      row->copy(engine.scene(), &grid.object()).require<BladeEntryGameEntity>().Init(item, 0);
    grid.reposition();
    engine.frame(1.0 / 60);
  });
  for (int i = 0; i < 60; ++i) engine.frame(1.0 / 60);
  const Frames plainly = measure(engine, [&] { plain.moveBy({0, 40}); });

  fmt::print("the island alone: {:.1f} ms a frame, {:.1f} at most\n", island.usual, island.slowest);
  fmt::print("opening the shop: {:.1f} ms; with all rows at once {:.1f} ms: {:.1f} times as long\n", opening,
             filling, filling / opening);
  fmt::print("scrolling adds {:.1f} ms to a frame, {:.1f} at most; with all rows {:.1f} and {:.1f}\n",
             scrolling.usual - island.usual, scrolling.slowest - island.usual, plainly.usual - island.usual,
             plainly.slowest - island.usual);
}
