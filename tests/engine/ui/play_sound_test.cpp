#include "engine/ui/play_sound.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

TEST(PlaySoundTest, PlaysAtItsMomentAlone) {
  using Trigger = PlaySound::Trigger;
  const auto clip = std::make_shared<AudioClip>(ClipSamples{48000, std::vector<float>(4800, 0.5f), {}});
  const std::pair<Trigger, const char*> cases[] = {
      {Trigger::activation, "activated"}, {Trigger::start, "started"}, {Trigger::hoverStart, "over"},
      {Trigger::hoverEnd, "away"},        {Trigger::press, "pressed"}, {Trigger::release, "released"},
      {Trigger::click, "clicked"},        {Trigger::call, "called"},   {Trigger::deactivation, "deactivated"},
  };
  for (const auto& [trigger, expected] : cases) {
    Engine engine;
    SceneObject& object = engine.scene().create("bell");
    object.setActive(false);
    PlaySound& sound = object.add<PlaySound>();
    sound.clip = clip;
    sound.trigger = trigger;

    std::string heard;
    const auto step = [&](const char* name, const auto& happen) {
      const std::size_t before = engine.audio().voiceCount();
      happen();
      if (engine.audio().voiceCount() > before) heard += name;
    };
    step("activated", [&] { object.setActive(true); });
    step("started", [&] { engine.frame(0); });
    step("over", [&] { sound.OnHovered(true); });
    step("away", [&] { sound.OnHovered(false); });
    step("pressed", [&] { sound.OnPressed({}); });
    step("released", [&] { sound.OnReleased({}); });
    step("clicked", [&] { sound.OnClicked({}); });
    if (trigger == Trigger::call) step("called", [&] { object.send("Play"); });
    step("deactivated", [&] { object.setActive(false); });
    EXPECT_EQ(heard, expected);
  }
}

struct Shy : PlaySound {
  bool canPlay() const override { return false; }
};

TEST(PlaySoundTest, StaysSilentWithoutAClipOrWhenItMayNot) {
  Engine engine;
  SceneObject& object = engine.scene().create("bell");
  object.add<PlaySound>().play();
  Shy& shy = object.add<Shy>();
  shy.clip = std::make_shared<AudioClip>(ClipSamples{48000, {1, 1, 1}, {}});
  shy.play();
  EXPECT_EQ(engine.audio().voiceCount(), 0u);
}

}  // namespace
}  // namespace quav
