#include <random>

#include "app/game_fixture.h"
#include "engine/ui/button.h"
#include "island/entities/ui_placeholder.h"
#include "menus/context/context_bar_script.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "ui/core/input_lock.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {
namespace {

// Has every building, opens one after another, and there presses buttons and drags things anywhere, while
// hours pass.
class RestlessVeteran : public IslandFixture, public testing::WithParamInterface<unsigned> {
 public:
  RestlessVeteran() {
    constexpr int highLevel = 45, ofEachItem = 6;
    player().info.tutorialComplete = true;
    reach(highLevel);
    for (const auto& [id, entry] : game().getStaticData()->itemList()) {
      const EntityType type = entry->getType();
      if (isStructure(type) && entry->storeVisible && countEntities(player(), *entry) == 0 &&
          IsEntityValidOnIsland(entry.get(), coreIslandId()) == ValidationCode::SUCCESS) {
        put(id, coreIslandId());
      }
      if (type == EntityType::GENERIC) player().inventory.internalSetItem({id, ofEachItem});
    }
    player().inventory.internalSetItem({CoinsID(), 1'000'000});
    player().inventory.internalSetItem({DiamondsID(), 100'000});
    game().lastSaveSnapshot = player().deepCopy();
    sync();
  }

  int below(std::size_t limit) { return static_cast<int>(random_() % limit); }
  std::string anywhere() { return fmt::format("{} {}", below(1280), below(720)); }

  // One that is seen, of those in menus and in the context bar.
  template <class T>
  std::string placeOfAny() {
    std::vector<std::string> places;
    for (const T* one : engine.scene().all<T>()) {
      const std::string path = pathOf(one->object());
      const auto isBelow = [&](std::string_view name) { return path.find(name) != std::string::npos; };
      const bool isOfHud = isBelow("HUD panel") && !isBelow("Context bar");
      if (isOfHud) continue;
      if (const std::string place = placeOf(one->object()); !place.empty()) places.push_back(place);
    }
    return places.empty() ? "" : places[below(places.size())];
  }

  std::string move() {
    const int what = below(12);
    const std::string thing = placeOfAny<DraggableUIElement>();
    if (what < 5 && !thing.empty()) return fmt::format("drag {} to {}", thing, anywhere());
    if (what == 11) return below(2) == 0 ? "pass 9h" : "key back";
    const std::string button = placeOfAny<Button>();
    return button.empty() ? "wait 1" : "click " + button;
  }

  static bool isAtHome() {
    return GameStateManager::Instance().grid && !game().isVisiting() &&
           GameStateManager::Instance().GetCurrentIslandId() == coreIslandId();
  }
  void comeToRest() {
    engine.passTime(9 * 3'600'000);  // what is being cleared away has gone
    for (int i = 0; i < 10; ++i) {
      run(1);
      if (!isAtHome()) continue;
      if (grid().MovingEntity) grid().CancelPlaceObject();
      grid().DeselectEntity();
      UIManager::Instance()->PopAll();
    }
  }

 private:
  std::mt19937 random_{GetParam()};
};

TEST_P(RestlessVeteran, LeavesTheIslandInOrder) {
  constexpr int visits = 12, movesEach = 12;
  std::string moves;
  for (int i = 0; i < visits; ++i) {
    const auto views = grid().all<UIGameEntity>();
    UIGameEntity& view = *views[below(views.size())];
    moves = view.object().name() + '\n';
    grid().AttemptSelectEntity(&view);
    run(0.6);
    for (int k = 0; k < movesEach && isAtHome(); ++k) {
      const std::string next = move();
      moves += next + '\n';
      Play(engine, next, "restless").finish(0.1);  // whether or not it can be done
      run(0.3);
    }
    comeToRest();
    if (!isAtHome()) {
      if (game().isVisiting()) game().returnHome();
      GameStateManager::Instance().LoadIsland(coreIslandId(), true);
      comeToRest();
    }
    SCOPED_TRACE(moves);
    ASSERT_TRUE(isAtHome());
    ASSERT_EQ(UIManager::Instance()->ActiveMenus(), 0);
    ASSERT_FALSE(InputLock::isHeld());
    ASSERT_FALSE(UIManager::Instance()->hud->contextbar_->IsDisabled());
    if (grid().all<UIPlaceholder>().empty()) expectOneViewEach();
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RestlessVeteran, testing::Values(1, 2));

}  // namespace
}  // namespace quav
