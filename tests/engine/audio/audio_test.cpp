#include "engine/audio/audio.h"

#include <SDL.h>

#include <chrono>
#include <cmath>
#include <fstream>
#include <numbers>
#include <thread>

#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/engine.h"
#include "engine/platform/disk_of.h"
#include "engine/platform/temporary_folder.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

constexpr int rate = 48000;

std::shared_ptr<AudioClip> constantClip(float level, std::size_t samples, int sampleRate = rate) {
  return std::make_shared<AudioClip>(ClipSamples{sampleRate, std::vector<float>(samples, level), {}});
}

std::shared_ptr<AudioClip> sineClip(double frequency, std::size_t samples) {
  ClipSamples sine{rate, {}, {}};
  for (std::size_t i = 0; i < samples; ++i) {
    sine.left.push_back(static_cast<float>(0.5 * std::sin(2 * std::numbers::pi * frequency * i / rate)));
  }
  return std::make_shared<AudioClip>(std::move(sine));
}

// An engine whose sound is kept.
struct Studio {
  Engine engine{{.sound = EngineOptions::Sound::mixed}};
  Audio& audio = engine.audio();
  std::vector<float> left, right;

  Studio() {
    audio.record([this](std::span<const float> pairs) {
      for (std::size_t i = 0; i < pairs.size(); i += 2) {
        left.push_back(pairs[i]);
        right.push_back(pairs[i + 1]);
      }
    });
  }
  void run(double seconds, int framesPerSecond = 60) {
    for (int i = 0; i < std::lround(seconds * framesPerSecond); ++i) engine.frame(1.0 / framesPerSecond);
  }
  AudioSource& source(std::shared_ptr<AudioClip> clip) {
    auto& source = engine.scene().create("source").add<AudioSource>();
    source.clip = std::move(clip);
    return source;
  }
};

std::size_t firstHeard(const std::vector<float>& samples) {
  return std::ranges::find_if(samples, [](float sample) { return sample != 0; }) - samples.begin();
}
std::size_t lastHeard(const std::vector<float>& samples) {
  return std::find_if(samples.rbegin(), samples.rend(), [](float sample) { return sample != 0; }).base() -
         samples.begin() - 1;
}
float largestStep(std::span<const float> samples) {
  float largest = 0;
  for (std::size_t i = 1; i < samples.size(); ++i)
    largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
  return largest;
}

// A few bars as a song engine would schedule them: notes that overlap, bend, loop and are cut.
std::vector<float> song(int framesPerSecond) {
  Studio studio;
  const auto tone = sineClip(440, 9000);
  for (int note = 0; note < 12; ++note) {
    const double start = 0.1 + note * 0.0731;
    studio.audio.play({.clip = tone,
                       .startAt = start,
                       .endAt = start + 0.2,
                       .gain = {0.3f, 0.1f * static_cast<float>(note)},
                       .pitch = std::pow(2.0f, static_cast<float>(note) / 12),
                       .loop = note % 2 == 0});
  }
  studio.run(1.5, framesPerSecond);
  studio.left.insert(studio.left.end(), studio.right.begin(), studio.right.end());
  return studio.left;
}

TEST(AudioTest, ScheduledMusicIsTheSameAtAnyFrameRate) {
  const std::vector<float> expected = song(60);
  EXPECT_EQ(expected.size(), 2 * 1.5 * rate);
  for (const int framesPerSecond : {60, 30, 20, 14}) {
    EXPECT_EQ(song(framesPerSecond), expected) << framesPerSecond << " frames a second";
  }
}

TEST(AudioTest, StartsAndEndsOnTheSample) {
  for (const int framesPerSecond : {20, 30, 60}) {
    Studio studio;
    AudioSource& source = studio.source(constantClip(0.5f, rate));
    studio.run(0.1, framesPerSecond);
    source.startAt(0.51234);
    source.endAt(0.76543);
    EXPECT_TRUE(source.isPlaying()) << "as soon as it is scheduled";
    studio.run(0.3, framesPerSecond);
    EXPECT_TRUE(source.isPlaying());
    studio.run(0.6, framesPerSecond);
    EXPECT_FALSE(source.isPlaying());

    const std::size_t start = 24592, end = 36741;  // the times above in samples
    EXPECT_EQ(firstHeard(studio.left), start);
    EXPECT_EQ(studio.left[start], 0.5f) << "no ramp at a start";
    EXPECT_EQ(lastHeard(studio.left), end - 1);
    EXPECT_LT(largestStep(std::span(studio.left).subspan(start)), 0.01f) << "no click where it is cut";
  }
}

TEST(AudioTest, StoppingWhatFadesAlreadyDoesNotBringItBack) {
  Studio studio;
  AudioSource& source = studio.source(constantClip(0.5f, rate));
  source.play();
  source.endAt(0.101);
  studio.run(0.1, 100);
  source.stop();
  studio.run(0.1, 100);
  EXPECT_EQ(lastHeard(studio.left), 4848 - 1);
  EXPECT_LT(largestStep(studio.left), 0.01f);
}

TEST(AudioTest, ClockAndLengthOfTheSoundFollowTheFramesWithoutDrift) {
  Studio studio;
  for (int i = 0; i < 7000; ++i) studio.engine.frame(0.0007);  // 33.6 samples
  EXPECT_EQ(studio.left.size(), std::lround(4.9 * rate));
  EXPECT_DOUBLE_EQ(studio.audio.time(), 4.9);
}

TEST(AudioTest, ThousandsOfNotesLeaveNothingBehind) {
  Studio studio;
  const auto blip = constantClip(0.01f, 100);
  std::vector<Voice> kept;
  for (int i = 0; i < 5000; ++i)
    kept.push_back(studio.audio.play({.clip = blip, .startAt = 0.5 + i * 0.0001}));
  EXPECT_TRUE(std::ranges::all_of(kept, &Voice::isPlaying));
  EXPECT_EQ(studio.audio.voiceCount(), 5000);
  studio.run(1.1);
  EXPECT_TRUE(std::ranges::none_of(kept, &Voice::isPlaying));
  EXPECT_EQ(studio.audio.voiceCount(), 0);
  EXPECT_EQ(blip->samples().use_count(), 1) << "ended voices let go of their samples";
}

TEST(AudioTest, LoopsWithoutAGapAtAnyPitch) {
  for (const float pitch : {1.0f, 0.7f, 1.9f}) {
    Studio studio;
    studio.audio.play({.clip = sineClip(480, 400), .pitch = pitch, .loop = true});  // four whole periods
    studio.run(0.5);
    for (std::size_t i = 100; i < studio.left.size(); ++i) {
      ASSERT_NEAR(studio.left[i], 0.5 * std::sin(2 * std::numbers::pi * 480 * pitch * i / rate), 2e-3)
          << "at sample " << i << ", pitch " << pitch;
    }
  }
}

TEST(AudioTest, PitchAndSampleRateChangeTheLength) {
  const struct {
    int sampleRate;
    float pitch;
    std::size_t heard;
  } cases[] = {{48000, 1, 9600}, {48000, 2, 4800}, {24000, 1, 19200}, {24000, 0.5f, 38400}};
  for (const auto& [sampleRate, pitch, heard] : cases) {
    Studio studio;
    studio.audio.play({.clip = constantClip(0.5f, 9600, sampleRate), .pitch = pitch});
    studio.run(1);
    EXPECT_NEAR(lastHeard(studio.left) + 1, heard, 2) << sampleRate << " at pitch " << pitch;
  }
}

TEST(AudioTest, ManyAtOnceAreTurnedDownInsteadOfClipped) {
  Studio studio;
  studio.audio.play({.clip = constantClip(1, 4800)});
  studio.run(0.2);
  EXPECT_EQ(studio.left[100], 1) << "what fits is left alone";
  const auto tone = sineClip(300, rate);
  for (int i = 0; i < 40; ++i) studio.audio.play({.clip = tone});
  studio.run(0.5);
  const auto [low, high] = std::ranges::minmax(studio.left);
  EXPECT_LE(high, 1);
  EXPECT_GE(low, -1);
  // Once turned down it is still a sine, not a square.
  EXPECT_LT(largestStep(std::span(studio.left).last(12000)), 0.05f);
}

TEST(AudioTest, PausingStopsTheClockAndLosesNothing) {
  Studio studio;
  Voice voice = studio.audio.play({.clip = constantClip(0.5f, 9600)});
  studio.run(0.1);
  studio.audio.setPaused(true);
  studio.run(0.1);
  const double paused = studio.audio.time();
  studio.run(1);
  EXPECT_EQ(studio.audio.time(), paused);
  EXPECT_TRUE(voice.isPlaying());
  EXPECT_EQ(studio.left.back(), 0);
  studio.audio.setPaused(false);
  studio.run(0.3);
  EXPECT_FALSE(voice.isPlaying());
  EXPECT_EQ(std::ranges::count_if(studio.left, [](float sample) { return sample != 0; }), 9600 - 1)
      << "all but the first sample of fading in";
  EXPECT_LT(largestStep(std::span(studio.left).subspan(1, 50000)), 0.01f);
}

TEST(AudioTest, ASourceFollowsItsSettings) {
  struct Case {
    const char* what;
    std::function<void(AudioSource&, Audio&)> change;
    float heard;
  };
  const Case cases[] = {
      {"as it is", [](auto&, auto&) {}, 0.5f},
      {"volume", [](auto& source, auto&) { source.volume = 0.5f; }, 0.25f},
      {"mute", [](auto& source, auto&) { source.mute = true; }, 0},
      {"global volume", [](auto&, auto& audio) { audio.setVolume(0.5f); }, 0.25f},
      {"global volume ignored",
       [](auto& source, auto& audio) { audio.setVolume(0), source.ignoreListenerVolume = true; }, 0.5f},
      {"no number", [](auto& source, auto&) { source.volume = std::nanf(""); }, 0},
      {"stopped", [](auto& source, auto&) { source.stop(); }, 0},
      {"disabled", [](auto& source, auto&) { source.setEnabled(false); }, 0},
      {"hidden", [](auto& source, auto&) { source.object().setActive(false); }, 0},
      {"destroyed", [](auto& source, auto&) { source.object().destroy(); }, 0},
  };
  for (const Case& test : cases) {
    Studio studio;
    AudioSource& source = studio.source(constantClip(0.5f, 2 * rate));
    source.play();
    studio.run(0.1);
    test.change(source, studio.audio);
    studio.run(0.2);
    EXPECT_FLOAT_EQ(studio.left.back(), test.heard) << test.what;
    EXPECT_LT(largestStep(studio.left), 0.01f) << test.what << " clicks";
  }
}

TEST(AudioTest, OneShotsOverlapAndAnotherPlayCutsTheFirst) {
  Studio studio;
  const auto clip = constantClip(0.25f, rate);
  AudioSource& source = studio.source(clip);
  source.playOneShot(clip);
  source.playOneShot(clip, 0.5f);
  EXPECT_TRUE(source.isPlaying());
  studio.run(0.1);
  EXPECT_FLOAT_EQ(studio.left.back(), 0.375f);
  source.play();
  source.play();
  studio.run(0.1);
  EXPECT_FLOAT_EQ(studio.left.back(), 0.625f);
  source.stop();
  EXPECT_FALSE(source.isPlaying());
  studio.run(0.1);
  EXPECT_EQ(studio.left.back(), 0);
}

TEST(AudioTest, PlaysFromASetPosition) {
  Studio studio;
  AudioSource& source = studio.source(constantClip(0.5f, rate));
  source.setSamplePosition(rate - 4800);
  source.play();
  studio.run(0.05);
  EXPECT_EQ(source.samplePosition(), rate - 2400);
  source.setSamplePosition(rate - 4800);
  studio.run(0.05);
  EXPECT_TRUE(source.isPlaying());
  studio.run(0.1);
  EXPECT_FALSE(source.isPlaying());
  EXPECT_EQ(lastHeard(studio.left), 7200 - 1);
}

TEST(AudioTest, SoundsFadeWithDistanceAndComeFromTheirSide) {
  const struct {
    Vec3 place;
    float blend, left, right;
  } cases[] = {
      {{0, 0, 5}, 1, 1, 1},                // nearer than the least distance
      {{0, 0, 20}, 1, 0.5f, 0.5f},         // twice as far
      {{0, 0, 40}, 1, 0.25f, 0.25f},       // and twice again
      {{0, 0, 900}, 1, 0.1f, 0.1f},        // beyond the greatest
      {{0, 0, 40}, 0, 1, 1},               // the same everywhere
      {{0, 0, 40}, 0.5f, 0.625f, 0.625f},  // half and half
      {{20, 0, 0}, 1, 0.2f, 0.5f},         // on the right
      {{-20, 0, 0}, 1, 0.5f, 0.2f},        // on the left
  };
  for (const auto& [place, blend, left, right] : cases) {
    Studio studio;
    SceneObject& camera = studio.engine.scene().create("camera");
    camera.transform().setPosition({100, 0, 0});
    camera.add<AudioListener>();
    AudioSource& source = studio.source(constantClip(1, rate));
    source.object().transform().setPosition(place + Vec3(100, 0, 0));
    source.spatialBlend = blend;
    source.minDistance = 10;
    source.maxDistance = 100;
    source.play();
    studio.run(0.1);
    EXPECT_NEAR(studio.left.back(), left, 1e-5) << place.x << " " << place.z;
    EXPECT_NEAR(studio.right.back(), right, 1e-5) << place.x << " " << place.z;
  }
}

std::vector<std::byte> bytesOf(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  const std::string text{std::istreambuf_iterator<char>(file), {}};
  const auto bytes = std::as_bytes(std::span(text));
  return {bytes.begin(), bytes.end()};
}

TEST(AudioTest, AFileHoldsTheSameSamplesEveryTime) {
  const TemporaryFolder folder;
  const std::filesystem::path path = folder.path / "song.wav";
  std::vector<std::byte> files[2];
  for (auto& file : files) {
    {
      Engine engine{{.sound = EngineOptions::Sound::mixed}};
      engine.audio().recordTo(path);
      engine.audio().play(
          {.clip = sineClip(440, 9000), .startAt = 0.05, .gain = {0.3f, 0.6f}, .pitch = 1.1f});
      for (int i = 0; i < 12; ++i) engine.frame(1.0 / 60);
    }
    file = bytesOf(path);
  }
  EXPECT_EQ(files[0], files[1]);

  Studio studio;
  studio.audio.play({.clip = sineClip(440, 9000), .startAt = 0.05, .gain = {0.3f, 0.6f}, .pitch = 1.1f});
  studio.run(0.2);
  const auto clip = readAudioClip(files[0], "song");
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->sampleRate(), rate);
  ASSERT_EQ(clip->sampleCount(), studio.left.size());
  for (std::size_t i = 0; i < studio.left.size(); ++i) {
    ASSERT_NEAR(clip->samples()->left[i], studio.left[i], 1e-6);
    ASSERT_NEAR(clip->samples()->right[i], studio.right[i], 1e-6);
  }
  const DiskOf room(10'000);
  studio.audio.recordTo(path);
  EXPECT_THROW(studio.run(1), Error) << "the disk is full";
  EXPECT_THROW(studio.audio.recordTo("/no/such/folder/song.wav"), Error);
}

TEST(AudioTest, ASoundCardDrivesTheClockByItself) {
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine{{.sound = EngineOptions::Sound::device}};
  const auto clip = constantClip(0.5f, 480);
  std::vector<Voice> voices;
  const auto playSoon = [&] {
    voices.push_back(engine.audio().play({.clip = clip, .startAt = engine.audio().time() + 0.02}));
    engine.frame(0);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  };
  playSoon();
  // On a busy machine the card may have come far before that.
  const double end = engine.audio().time() + 0.3;
  const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
  while (engine.audio().time() < end && std::chrono::steady_clock::now() < deadline) playSoon();
  engine.frame(0);
  EXPECT_GE(engine.audio().time(), end);
  EXPECT_FALSE(voices.front().isPlaying());
  EXPECT_LT(engine.audio().voiceCount(), voices.size());
}

TEST(AudioTest, ASoundCardMayComeBack) {
  const TemporaryFolder folder;
  const auto heard = folder.path / "heard";
  SDL_setenv("SDL_AUDIODRIVER", "disk", 1);  // a card that is gone once its file fails
  SDL_setenv("SDL_DISKAUDIOFILE", "/dev/full", 1);
  Engine engine{{.sound = EngineOptions::Sound::device}};
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  SDL_setenv("SDL_DISKAUDIOFILE", heard.c_str(), 1);
  const auto hears = [&] { return std::filesystem::exists(heard) && !std::filesystem::is_empty(heard); };
  for (int i = 0; i < 1000 && !hears(); ++i) {
    engine.frame(0.1);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_TRUE(hears());
}

}  // namespace
}  // namespace quav
