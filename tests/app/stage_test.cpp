#include <fmt/format.h>

#include <cmath>
#include <optional>
#include <span>

#include "app/game_types.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "media/midi/midi_manager.h"
#include "media/stage/singer.h"

namespace quav {
namespace {

class StageTest : public testing::Test {
 public:
  void open(EngineOptions::Display display) {
    engine.emplace(EngineOptions{.display = display,
                                 .sound = EngineOptions::Sound::mixed,
                                 .size = {640, 360},
                                 .content = QUAV_CONTENT});
    registerGameTypes(engine->assets());
    engine->assets().find<Template>("stage/scene")->copy(engine->scene());
    run(0.1);
  }
  void run(double seconds) {
    for (double time = 0; time < seconds; time += 0.05) engine->frame(0.05);
  }
  Singer& singer(const char* name) { return engine->scene().find(name)->require<Singer>(); }
  std::string shownBy(const Singer& singer) {
    return singer.object().require<AnimRenderer2D>().AnimData()->name();
  }

  std::optional<Engine> engine;
};

TEST_F(StageTest, AMonsterSleepsAndWakesWhenItsPixelsAreTouched) {
  open(EngineOptions::Display::offscreen);
  Singer& doola = singer("Doola");
  const Vec3 belly = doola.object().transform().worldPosition() + Vec3(0, 0.9f, 0);
  const Vec2 there(Camera::main(engine->scene())->worldToScreen(belly));
  const auto touch = [&](Vec2 place) {
    engine->input().play(InputScript::parse(fmt::format("at 0 click {} {}", place.x, place.y), "player"));
    run(2);
  };
  touch(there);
  EXPECT_TRUE(doola.isAsleep());
  EXPECT_EQ(shownBy(doola), "sleep");
  EXPECT_TRUE(doola.object().require<MidiTrackInstance>().IsMuted());
  touch({20, 200});
  EXPECT_TRUE(doola.isAsleep()) << "that was the sea";
  touch(there);
  EXPECT_FALSE(doola.isAsleep());
  EXPECT_NE(shownBy(doola), "sleep");
  for (const char* other : {"Bombu", "Lumi", "Pilli"}) EXPECT_FALSE(singer(other).isAsleep()) << other;
}

TEST_F(StageTest, FromNearTheSongIsAsLoudAndEverybodyIsHeardFromTheirPlace) {
  const auto hear = [&](const char* input) {
    open(EngineOptions::Display::none);
    double left = 0, right = 0, both = 0;
    engine->audio().record([&](std::span<const float> pairs) {
      for (std::size_t i = 0; i + 1 < pairs.size(); i += 2) {
        left += pairs[i] * pairs[i];
        right += pairs[i + 1] * pairs[i + 1];
        both += pairs[i] * pairs[i + 1];
      }
    });
    engine->input().play(InputScript::parse(input, "player"));
    run(20);
    return std::pair(10 * std::log10(left + right), both / std::sqrt(left * right));
  };
  const auto [far, farLikeness] = hear("");
  const auto [near, nearLikeness] = hear("at 0 move 100 180\nat 0.1 wheel 9");
  EXPECT_NEAR(near, far, 2) << "decibels";
  EXPECT_LT(farLikeness, 0.96) << "the same on both sides";
  EXPECT_LT(nearLikeness, 0.96);
}

TEST_F(StageTest, NothingGathersWhileMonstersComeAndGo) {
  open(EngineOptions::Display::none);
  const auto round = [&] {
    for (const char* name : {"Bombu", "Tokk", "Suvi"}) singer(name).touch();
    run(2.5);
    for (const char* name : {"Bombu", "Tokk", "Suvi"}) singer(name).touch();
    run(0.5);
    engine->scene().find("Lumi")->destroy();
    SceneObject& lumi = engine->assets().find<Template>("monsters/lumi")->copy(engine->scene());
    lumi.require<MidiTrackInstance>().Init();
    run(2);
  };
  const auto counts = [&] {
    return std::vector<std::size_t>{engine->scene().all<AnimRenderer2D>().size(),
                                    engine->scene().all<Component>(Inactive::include).size(),
                                    MidiManager::Instance()->Midi()->singers().size()};
  };
  for (int i = 0; i < 2; ++i) round();
  const auto before = counts();
  for (int i = 0; i < 4; ++i) round();
  const auto after = counts();
  EXPECT_EQ(after[0], before[0]);
  EXPECT_EQ(after[1], before[1]);
  EXPECT_EQ(after[2], before[2]);
  EXPECT_LE(AnimController2DCache::Instance()->controllers().size(), 6u);
}

}  // namespace
}  // namespace quav
