#include <random>
#include <ranges>

#include "app/game_fixture.h"
#include "tutorials/tutorial_signs.h"

namespace quav {
namespace {

// Follows the signs of the introduction, but in half of their moves taps, drags or goes back anywhere, and
// now and then the server sends all anew.
class ClumsyNewcomer : public NewcomerFixture, public testing::WithParamInterface<unsigned> {
 public:
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  std::string anywhere() { return fmt::format("{} {}", below(1280), below(720)); }

  std::string tapOn(std::string_view name) {
    // Of several that which came last lies above the others.
    for (const SceneObject* thing : Onlooker(engine).find(name) | std::views::reverse) {
      if (const std::string place = placeOf(*thing); !place.empty()) return "click " + place;
    }
    return "";
  }

  std::string asTold() {
    // A question lies over all else.
    for (const char* name : {"Decline", "No", "Popup next button", "Banner next button"}) {
      if (const std::string tap = tapOn(name); !tap.empty()) return tap;
    }
    for (const TutorialHand* hand : engine.scene().all<TutorialHand>()) {
      const auto way = hand->way();
      const std::string from = way ? placeOf(*way->from) : "", to = way ? placeOf(*way->to) : "";
      if (!from.empty() && !to.empty()) return fmt::format("drag {} to {}", from, to);
    }
    for (const TutorialPointer* pointer : engine.scene().all<TutorialPointer>()) {
      const std::string place = pointer->target() ? placeOf(*pointer->target()) : "";
      if (!place.empty()) return "click " + place;
    }
    return "wait 1";  // for something that ripens
  }

  std::string astray() {
    const int what = below(10);
    if (what < 5) return "click " + anywhere();
    if (what < 8) return fmt::format("drag {} to {}", anywhere(), anywhere());
    return what == 8 ? "key back" : tapOn("Close");
  }

  std::string told() {
    for (const SceneObject* banner : Onlooker(engine).find("Banner")) {
      if (Onlooker(engine).look(*banner).hidden.empty()) return textOf(*banner);
    }
    return "";
  }

 private:
  std::mt19937 random_{GetParam()};
};

TEST_P(ClumsyNewcomer, LearnsTheGameAllTheSame) {
  play(R"(
wait "Popup next button" for 60
click "Popup next button")");
  constexpr double patience = 240;
  std::string last, moves;
  double since = engine.time();
  while (!player().info.tutorialComplete) {
    run(0.3);
    if (const std::string now = told(); now != last) {
      last = now;
      moves.clear();
      since = engine.time();
    }
    if (engine.time() - since > patience) {
      shoot(fmt::format("stuck_{}", GetParam()));
      FAIL() << "stuck at \"" << last << "\" after\n" << moves;
    }
    if (below(14) == 0) {
      moves += "a sync\n";
      sync();
      continue;
    }
    const std::string move = below(2) == 0 ? astray() : asTold();
    moves += move + '\n';
    Play(engine, move, "clumsy").finish(0.1);  // whether or not it can be done
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, ClumsyNewcomer, testing::Values(1, 2, 3));

}  // namespace
}  // namespace quav
