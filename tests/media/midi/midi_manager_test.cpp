#include "media/midi/midi_manager.h"

#include <cmath>
#include <numbers>

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "media/midi/midi_track_instance.h"
#include "song_maker.h"

namespace quav {
namespace {

constexpr int rate = 48000;
constexpr int division = 480;

// A track with a note of one beat on each beat from `from` to `to`, and a loop of the same length.
std::vector<Bytes> beats(std::string_view name, int from, int to) {
  std::vector<Bytes> track{trackName(name), meta(from * division, 6, {'['})};
  for (int beat = from; beat < to; ++beat) {
    track.push_back(noteOn(0, 60));
    track.push_back(noteOff(division, 60));
  }
  track.push_back(meta(0, 6, {']'}));
  return track;
}

// A stage at half a second for a beat, whose sound is kept.
struct Stage {
  Engine engine{{.sound = EngineOptions::Sound::mixed}};
  Ref<MidiManager> manager = MidiManager::Instance();
  std::shared_ptr<AudioClip> click;
  std::vector<float> sound;
  int framesPerSecond;

  explicit Stage(int framesPerSecond = 50) : framesPerSecond(framesPerSecond) {
    // Long enough to be cut by the end of its note.
    click = std::make_shared<AudioClip>(ClipSamples{rate, std::vector<float>(rate / 10, 0.1f), {}});
    engine.audio().record([this](std::span<const float> pairs) {
      for (std::size_t i = 0; i < pairs.size(); i += 2) sound.push_back(pairs[i]);
    });
  }
  MidiFile& song() { return *manager->Midi(); }

  void load(std::vector<std::vector<Bytes>> tracks) {
    tracks.insert(tracks.begin(), {trackName("Song"), tempo(500000), noteOn(0, 1)});
    manager->Load(BytesAsset(songFile(1, division, tracks)), -0.1, false);
  }
  MidiTrackInstance& sing(const char* track, bool muted = false) {
    auto& singer = engine.scene().create(track).add<MidiTrackInstance>();
    singer.NoteConfig = MidiNoteTrackConfig{track, {{click, 60}}};
    singer.AnimConfig = MidiAnimTrackConfig{std::string(track) + " moves", {}};
    singer.setMuted(muted);
    singer.Init();
    return singer;
  }
  void run(double seconds) {
    for (int i = 0; i < std::lround(seconds * framesPerSecond); ++i) engine.frame(1.0 / framesPerSecond);
  }
  std::vector<std::size_t> onsets() const {
    std::vector<std::size_t> onsets;
    for (std::size_t i = 0; i < sound.size(); ++i) {
      if (sound[i] != 0 && (i == 0 || sound[i - 1] == 0)) onsets.push_back(i);
    }
    return onsets;
  }
};

std::size_t sampleOf(double seconds) { return static_cast<std::size_t>(std::lround(seconds * rate)); }

TEST(MidiManagerTest, NotesAreHeardHalfASecondAfterTheirTimeAtAnyFrameRate) {
  // One beat before the song, then beats 0 to 3, round and round.
  std::vector<std::size_t> expected;
  for (int beat = 0; beat < 10; ++beat) {
    expected.push_back(sampleOf(0.5 + 0.5 + 0.5 * (beat + 1.0 / division)));
  }
  for (const int framesPerSecond : {60, 50, 30, 20, 7}) {
    Stage stage(framesPerSecond);
    stage.load({beats("A", 0, 4)});
    stage.sing("A");
    stage.manager->Play();
    stage.run(6);
    EXPECT_EQ(stage.onsets(), expected) << framesPerSecond << " frames a second";
  }
}

TEST(MidiManagerTest, ATemplateSaysWhatASingerSings) {
  Stage stage;
  stage.load({beats("A", 0, 4)});
  SceneObject& singer = stage.engine.scene().create("singer");
  auto& part = singer.add<MidiTrackData>();
  part.NoteConfig = MidiNoteTrackConfig{"A", {{stage.click, 60}}};
  part.AnimConfig = MidiAnimTrackConfig{"A moves", {}};
  singer.add<MidiTrackInstance>().Init();
  stage.manager->Play();
  stage.run(3);
  EXPECT_GE(stage.onsets().size(), 3u);
}

TEST(MidiManagerTest, OnlyWhatSomebodySingsIsPlayed) {
  Stage stage;
  stage.load({beats("A", 0, 16), beats("B", 32, 48), beats("C", 8, 40)});
  const auto loop = [&] { return std::pair(stage.song().loopStart(), stage.song().loopEnd()); };
  using Skips = std::vector<MidiFile::SkipPoint>;

  stage.sing("A");
  auto& b = stage.sing("B");
  EXPECT_EQ(loop(), std::pair(0.0f, 48.0f));
  EXPECT_EQ(stage.song().skipPoints(), (Skips{{16, 32}}));
  auto& c = stage.sing("C");
  EXPECT_EQ(stage.song().skipPoints(), Skips{});
  c.setMuted(true);
  b.setMuted(true);
  EXPECT_EQ(loop(), std::pair(0.0f, 16.0f));
  b.setMuted(false);

  // 33 beats in a row, though 16 beats lie between the 16th and the 17th.
  stage.manager->Play();
  stage.run(18.2);
  const auto onsets = stage.onsets();
  ASSERT_EQ(onsets.size(), 35u);
  for (std::size_t i = 1; i < onsets.size(); ++i) {
    // A jump is worked out in whole samples of the song's own clock.
    EXPECT_NEAR(static_cast<double>(onsets[i] - onsets[i - 1]), rate / 2, 2) << "after note " << i;
  }
}

TEST(MidiManagerTest, AStallDoesNotMoveTheSong) {
  Stage stage;
  stage.load({beats("A", 0, 64)});
  stage.sing("A");
  stage.manager->Play();
  stage.run(2);
  stage.engine.frame(0);  // sees the sound of the frame before
  const double before = stage.song().currentTime();
  stage.engine.frame(0.6);
  stage.engine.frame(0);
  EXPECT_EQ(stage.song().currentTime(), before);
  stage.engine.frame(0.5);
  stage.engine.frame(0);
  EXPECT_NEAR(stage.song().currentTime(), before + 1, 1e-4);
}

TEST(MidiManagerTest, ALoopEndThatHasPassedCountsFromTheNextTimeRound) {
  Stage stage;
  stage.load({beats("A", 0, 16)});
  stage.sing("A");
  MidiFile& song = stage.song();
  song.play(10);
  song.setLoopEnd(8);
  stage.run(2);
  EXPECT_NEAR(song.currentTime(), 14, 0.05);
  stage.run(2);
  EXPECT_NEAR(song.currentTime(), 2, 0.05);
  stage.run(4);
  EXPECT_NEAR(song.currentTime(), 2, 0.05);
}

TEST(MidiManagerTest, AnotherSpeedAndAFadeTakeTheSongFromWhereItIs) {
  Stage stage;
  stage.load({beats("A", 0, 16)});
  stage.sing("A");
  MidiFile& song = stage.song();
  stage.manager->Play();
  stage.run(1.5);
  const double before = song.currentTime();
  EXPECT_EQ(song.BPM(), 120);
  song.setPlayRate(2);
  EXPECT_EQ(song.BPM(), 240);
  song.setFade(0, 1);
  stage.run(1);
  EXPECT_NEAR(song.currentTime(), before + 4, 0.001);
  stage.run(0.5);
  EXPECT_EQ(stage.sound.back(), 0);
  EXPECT_EQ(song.countNotes(1, 0, 2), 2);
  EXPECT_NEAR(song.nextNoteEnd(1, 0.5, 3), 0.5, 0.001);
}

TEST(MidiManagerTest, TheMoreSingThroughOneVoiceTheQuieter) {
  Stage stage;
  stage.load({beats("A", 0, 4)});
  auto& first = stage.sing("A");
  const auto bank = first.audiotrack()->bank;
  EXPECT_EQ(bank->vol, 1);
  stage.sing("A");
  EXPECT_EQ(bank->vol, 0.8f);
  stage.sing("A");
  EXPECT_FLOAT_EQ(bank->vol, 4.0f / 6);
  EXPECT_EQ(stage.sing("A", true).audiotrack()->bank, bank);
  EXPECT_FLOAT_EQ(bank->vol, 4.0f / 6) << "a muted one does not count";

  stage.manager->Play();
  stage.run(1.02);
  EXPECT_FLOAT_EQ(stage.sound.at(sampleOf(1 + 0.5 / division) + 10), 3 * 0.1f * 4 / 6);
  first.object().destroy();
  stage.run(0.5);
  EXPECT_FLOAT_EQ(stage.sound.at(sampleOf(1.5 + 0.5 / division) + 10), 2 * 0.1f * 0.8f);
}

TEST(MidiManagerTest, ANoteCanBeHadAtOnceAndAtAnyPitch) {
  Stage stage;
  stage.load({beats("A", 0, 4)});
  MidiTrack& singer = *stage.sing("A").audiotrack();
  MidiFile& song = stage.song();
  const auto expectSeconds = [&](double length, const char* what) {
    stage.sound.clear();
    stage.run(0.5);
    EXPECT_NEAR(static_cast<double>(std::ranges::count(stage.sound, 0)), rate * (0.5 - length), 100) << what;
  };
  song.playSound(singer, 60, 1, 2);
  expectSeconds(0.05, "twice as fast");
  song.playSound(singer, 61, 1, 1);
  expectSeconds(0, "which it cannot sing");
  song.playSound(singer, 60, 1, 1);
  song.setTrackPitch(singer, 0.5f);
  expectSeconds(0.2, "while it sounds");
  song.setPitch(2);
  song.playSound(singer, 60, 1, 1);
  expectSeconds(0.05, "of the whole song");
}

TEST(MidiManagerTest, ASoloIsHeardAloneUntilTheOthersJoinIn) {
  Stage stage;
  stage.load({beats("A", 8, 32), beats("B", 0, 32)});
  auto& soloist = stage.sing("A");
  stage.sing("B");
  stage.manager->Play();
  stage.run(2);
  EXPECT_DOUBLE_EQ(soloist.singAlone(2), 4.5) << "two bars, half a second later";
  EXPECT_EQ(stage.song().currentTime(), 8) << "where the singer begins";
  stage.run(6);
  const auto loudness = [&](double since) { return stage.sound.at(sampleOf(2 + since + 0.05)); };
  for (const double since : {0.5, 2.0, 4.0}) EXPECT_FLOAT_EQ(loudness(since), 0.1f) << since;
  for (const double since : {4.5, 5.0}) EXPECT_FLOAT_EQ(loudness(since), 0.2f) << since;

  // Whoever goes in the middle of a solo keeps nobody silent.
  soloist.singAlone(2);
  soloist.object().destroyNow();
  stage.run(1);
  EXPECT_FLOAT_EQ(loudness(6.5), 0.1f);
}

TEST(MidiManagerTest, TheFirstSingerWakesAStoppedSong) {
  Stage stage;
  stage.load({beats("A", 8, 16), beats("B", 0, 4)});
  auto& singer = stage.sing("A", true);
  stage.manager->Play();
  stage.run(0.1);
  EXPECT_EQ(stage.song().State(), MidiState::STOPPED);
  singer.setMuted(false);
  EXPECT_EQ(stage.song().State(), MidiState::ACTIVE);
  EXPECT_EQ(stage.song().currentTime(), 7) << "nobody waits for the singer's entry";

  singer.object().destroyNow();
  EXPECT_EQ(stage.song().State(), MidiState::STOPPED);
  stage.sing("B");
  EXPECT_EQ(stage.song().currentTime(), -1);
  EXPECT_TRUE(stage.sing("A").audiotrack()) << "the same track again, which had been let go";
  EXPECT_FALSE(stage.sing("Nobody").audiotrack());
}

TEST(MidiManagerTest, GesturesFollowTheSoundAndNotTheClock) {
  Stage stage;
  stage.load({beats("A", 0, 4), beats("A moves", 0, 4), beats("Song moves", 0, 4)});
  auto& singer = stage.sing("A");
  stage.manager->Play();
  stage.run(0.98);
  ASSERT_TRUE(singer.animtrack());
  const auto now = [&] { return stage.engine.audio().time(); };
  EXPECT_FALSE(singer.animtrack()->heardAt(now()));
  stage.run(0.04);
  ASSERT_TRUE(singer.animtrack()->heardAt(now()));
  EXPECT_NEAR(singer.animtrack()->heardAt(now())->since, 1, 0.002);
  EXPECT_NEAR(stage.song().getEventAbsoluteTime(2).value(), 0.5, 0.002) << "the second beat";
  EXPECT_FALSE(stage.manager->AddAnimTrackInstance("Song")) << "the first track";
  singer.setMuted(true);
  EXPECT_FALSE(singer.animtrack());
}

TEST(MidiManagerTest, SingersServeOneSongOnly) {
  Stage stage;
  stage.load({beats("A", 0, 4)});
  auto& singer = stage.sing("A");
  const BytesAsset damaged({std::byte{1}});
  stage.manager->Load(damaged, 0, true);
  EXPECT_FALSE(singer.audiotrack());
  EXPECT_EQ(stage.song().tracks(), 0);
  stage.load({beats("A", 0, 4)});
  EXPECT_FALSE(singer.audiotrack());
  stage.manager->Play();
  stage.run(3);
  EXPECT_TRUE(stage.onsets().empty());
}

// Singers come, go, and are silenced all the time.
TEST(MidiManagerTest, ComingAndGoingLeavesNothingBehind) {
  Stage stage(10);
  stage.load({beats("A", 0, 32), beats("B", 0, 32)});
  stage.sing("A");
  stage.manager->Play();
  std::vector<Ref<MidiTrackInstance>> others;
  std::size_t objects = 0, singers = 0, voices = 0;
  for (int round = 0; round < 300; ++round) {
    others.emplace_back(stage.sing(round % 3 ? "B" : "A", round % 5 == 0));
    if (others.size() > 3) {
      others.front()->object().destroy();
      others.erase(others.begin());
    }
    others[round % others.size()]->setMuted(round % 2);
    stage.run(2);
    stage.sound.clear();
    if (round == 100) {
      objects = stage.engine.scene().objectCount();
      singers = stage.song().singers().size();
      voices = stage.engine.audio().voiceCount();
    }
  }
  EXPECT_LE(stage.engine.scene().objectCount(), objects + 8);
  EXPECT_LE(stage.song().singers().size(), singers + 1);
  EXPECT_LE(stage.engine.audio().voiceCount(), voices + 8);
}

}  // namespace
}  // namespace quav
