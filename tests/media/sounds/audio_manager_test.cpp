#include "media/sounds/audio_manager.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

using enum AudioManager::SoundContext;

struct Room {
  Engine engine{{.sound = EngineOptions::Sound::mixed}};
  std::shared_ptr<AudioClip> clip =
      std::make_shared<AudioClip>(ClipSamples{48000, std::vector<float>(48000, 0.125f), {}});
  float last = 0;

  Room() {
    engine.audio().record([this](std::span<const float> pairs) { last = pairs[0]; });
  }
  float heard() {
    for (int i = 0; i < 4; ++i) engine.frame(0.02);
    return last;
  }
};

TEST(AudioManagerTest, SomeSoundsOverlapAndOthersCutOffTheLast) {
  const struct {
    AudioManager::SoundContext context;
    float heard;
  } cases[]{{ANY, 0.25f}, {MENU, 0.125f}, {ENTITY, 0.125f}, {AudioManager::SoundContext(3), 0}};
  for (const auto& [context, heard] : cases) {
    Room room;
    AudioManager::PlaySound(room.clip, context);
    room.heard();
    AudioManager::PlaySound(room.clip, context);
    AudioManager::PlaySound(nullptr, context);
    EXPECT_FLOAT_EQ(room.heard(), heard) << static_cast<int>(context);
  }
}

TEST(AudioManagerTest, OfALongOneOnlyTheBeginningIsHeard) {
  Room room;
  AudioManager::PlayBriefly(room.clip, ENTITY, 0.2);
  EXPECT_GT(room.heard(), 0);
  room.engine.frame(0.2);
  EXPECT_EQ(room.heard(), 0);
}

TEST(AudioManagerTest, ThePlayerCanSilenceThem) {
  Room room;
  auto& button = room.engine.scene().create("button").add<AudioManagerPlaySound>();
  button.clip = room.clip;
  bool isMuted = true;
  AudioManager::AskAmbienceMuted([&] { return isMuted; });
  for (const auto context : {ANY, MENU, ENTITY}) AudioManager::PlaySound(room.clip, context);
  button.play();
  EXPECT_EQ(room.heard(), 0);
  isMuted = false;
  button.play();
  EXPECT_GT(room.heard(), 0);
}

TEST(AudioManagerTest, ThePlaceIsHeardOverAndOverUnlessSilenced) {
  Room room;
  SceneObject& surf = room.engine.scene().create("surf");
  surf.add<AudioSource>().clip = room.clip;
  surf.add<AmbientSound>();
  bool isMuted = true;
  AudioManager::AskAmbienceMuted([&] { return isMuted; });
  EXPECT_EQ(room.heard(), 0);
  isMuted = false;
  room.engine.frame(2);  // longer than the clip
  EXPECT_GT(room.heard(), 0);
}

TEST(AudioManagerTest, AnimationsSetOffASound) {
  Room room;
  auto& source = room.engine.scene().create("chime").add<AudioSource>();
  source.clip = room.clip;
  auto& trigger = room.engine.scene().create("door").add<AudioSourceTrigger>();
  trigger.Play();  // none is set
  trigger.audioSource = &source;
  EXPECT_EQ(room.heard(), 0);
  trigger.Play();
  EXPECT_GT(room.heard(), 0);
}

}  // namespace
}  // namespace quav
