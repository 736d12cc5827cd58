#include "media/sync_midi_anim.h"

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "media/midi/midi_manager.h"
#include "media/midi/song_maker.h"

namespace quav {
namespace {

// A singer whose gesture is note 1, in a song of 120 beats a minute. It plays from its second beat on.
class DanceTest : public testing::Test {
 public:
  Engine engine{{.sound = EngineOptions::Sound::mixed}};
  std::shared_ptr<AnimData2D> idle = animation(""), gesture = animation("60");
  AnimRenderer2D* renderer = nullptr;

  static std::shared_ptr<AnimData2D> animation(const char* tempo) {
    auto data = std::make_shared<AnimData2D>();
    data->EndTime = 4;
    data->Looping = true;
    if (*tempo) data->Properties["BPM"] = tempo;
    return data;
  }
  void start(const std::vector<Bytes>& moves) {
    std::vector<Bytes> track{trackName("Moves")};
    track.insert(track.end(), moves.begin(), moves.end());
    const auto song = songFile(1, 480,
                               {{trackName("Song"), tempo(500000), trackEnd(0)},
                                {trackName("Voice"), meta(0, 6, {'['}), noteOn(0, 60), noteOff(480 * 16, 60),
                                 meta(0, 6, {']'}), trackEnd(0)},
                                {track}});
    SceneObject& singer = engine.scene().create("singer");
    renderer = &singer.add<AnimRenderer2D>();
    auto& part = singer.add<MidiTrackInstance>();
    part.NoteConfig = MidiNoteTrackConfig{"Voice", {}};
    part.AnimConfig = MidiAnimTrackConfig{"Moves", {{gesture, 1}}};
    singer.add<SyncMidiAnim>().DefaultAnimData = idle;
    MidiManager::Instance()->Load(BytesAsset(song), -0.1, false);
    part.Init();
    MidiManager::Instance()->Play();
  }
  // Seconds from the song's start until the gesture begins.
  std::vector<double> gesturesWithin(double seconds) {
    std::vector<double> times;
    auto before = idle;
    for (const double end = engine.time() + seconds; engine.time() < end; before = renderer->AnimData()) {
      engine.frame(0.01);
      if (renderer->AnimData() == gesture && before != gesture) times.push_back(engine.time() - 0.5);
    }
    return times;
  }
};

TEST_F(DanceTest, AGestureBeginsWhenItsNoteIsHeard) {
  start({noteOn(480 * 2, 1), noteOff(480, 1), noteOn(480, 7), noteOff(480, 7)});
  const auto times = gesturesWithin(4);
  ASSERT_EQ(times.size(), 1u) << "nobody knows note 7";
  // One beat before the song, two of it, and half a second until the sound.
  EXPECT_NEAR(times[0], 1.5, 0.05);
}

TEST_F(DanceTest, WhoSleepsFromTheStartBreathesInTheirOwnTime) {
  idle = animation("60");
  start({});
  renderer->object().require<SyncMidiAnim>().Rest(idle);
  gesturesWithin(1);
  EXPECT_EQ(renderer->TimeScale(), 1);
}

TEST_F(DanceTest, NotesFasterThanTheSoundsDelayAreAllDanced) {
  std::vector<Bytes> moves;
  for (int i = 0; i < 8; ++i) {
    moves.push_back(noteOn(120, 1));
    moves.push_back(noteOff(120, 1));
  }
  start(moves);
  EXPECT_EQ(gesturesWithin(4).size(), 8u);
}

TEST_F(DanceTest, NobodyRestsBetweenNotesThatFollowEachOther) {
  std::vector<Bytes> moves;
  for (int i = 0; i < 16; ++i) {
    moves.push_back(noteOn(0, 1));
    moves.push_back(noteOff(240, 1));
  }
  start(moves);
  while (renderer->AnimData() != gesture) engine.frame(0.001);
  for (int frame = 0; frame < 3900; ++frame) {
    engine.frame(0.001);
    ASSERT_EQ(renderer->AnimData(), gesture) << "in frame " << frame;
  }
}

// The song goes from its 4th beat to its 16th. Gestures beyond both ends are nobody's.
TEST_F(DanceTest, OnlyWhatIsHeardIsDancedWhenTheSongStartsOver) {
  start({noteOn(480 * 2, 1), noteOff(480, 1), noteOn(480 * 7, 1), noteOff(480 * 20, 1)});
  MidiManager::Instance()->Midi()->setLoopStart(4);
  MidiManager::Instance()->Midi()->setLoopEnd(16);
  gesturesWithin(8.5 + 0.5 + 0.1);  // beats -1 to 16, half a second late
  EXPECT_EQ(renderer->AnimData(), idle) << "its end was left out";
  EXPECT_TRUE(gesturesWithin(2.8).empty());
  EXPECT_EQ(gesturesWithin(0.5).size(), 1u) << "the 10th beat again";
}

TEST_F(DanceTest, AGestureKeepsTheSongsTimeAllItsRounds) {
  start({noteOn(0, 1), noteOff(480 * 16, 1)});
  gesturesWithin(1.1);
  ASSERT_EQ(renderer->AnimData(), gesture);
  EXPECT_FLOAT_EQ(renderer->TimeScale(), 2) << "60 beats a minute in a song of 120";
  const float before = renderer->CurrentTime();
  renderer->setCurrentTime(before + 1);
  engine.frame(0.01);
  EXPECT_NEAR(renderer->CurrentTime(), before, 0.1) << "it is brought back";
  gesturesWithin(3);
  const float later = renderer->CurrentTime();
  gesturesWithin(0.5);
  EXPECT_NEAR(renderer->CurrentTime() - later, 1, 0.1) << "in the second round as in the first";
}

}  // namespace
}  // namespace quav
