#include "media/midi/midi_song.h"

#include "base/log.h"
#include "base/ref.h"
#include "song_maker.h"

namespace quav {
namespace {

using Events = std::vector<MidiEvent>;

std::shared_ptr<const MidiSong> read(int format, int division,
                                     const std::vector<std::vector<Bytes>>& tracks) {
  return readMidiSong(songFile(format, division, tracks), "test");
}

TEST(MidiSongTest, NotesAreKeptApartByTwoTicks) {
  const auto song = read(1, 480,
                         {{trackName("Hum"), noteOn(480, 60), noteOff(480, 60), noteOn(0, 62, 50),
                           event(240, {64, 70}),  // running status
                           noteOn(240, 62, 0), meta(0, 1, Bytes(200, 'x')), event(0, {0xb0, 7, 100}),
                           event(0, {0xc0, 5}), event(0, {0xf0, 3, 1, 2, 0xf7}), trackEnd(480)}});
  ASSERT_TRUE(song);
  EXPECT_EQ(song->parts.at(0)->name, "Hum");
  EXPECT_EQ(song->parts.at(0)->events, (Events{{9, 60, 100, 481 / 480.0f},
                                               {8, 60, 0, 959 / 480.0f},
                                               {9, 62, 50, 961 / 480.0f},
                                               {9, 64, 70, 1201 / 480.0f},
                                               {8, 62, 0, 1439 / 480.0f}}));
  EXPECT_EQ(song->tempo, 0.5f) << "without a tempo event";
  EXPECT_EQ(song->firstEvent, 0);
  EXPECT_EQ(song->lastEvent, 4);
  EXPECT_EQ(song->loopStart, 0) << "without markers the whole song";
  EXPECT_EQ(song->loopEnd, 4);
}

TEST(MidiSongTest, TracksWithoutALoopOfTheirOwnTakeTheSongs) {
  const auto song = read(1, 4,
                         {{tempo(500000), meta(32, 6, {'['}), meta(64, 6, {']'}), tempo(600000)},
                          {meta(16, 6, {'['}), meta(0, 6, letters("[x")), noteOn(120, 60)},
                          {meta(48, 6, {']'})}});  // the longest counts for the song
  ASSERT_TRUE(song);
  EXPECT_EQ(song->tempo, 0.6f) << "the last one counts, for the whole song";
  EXPECT_EQ(std::pair(song->loopStart, song->loopEnd), std::pair(4.0f, 24.0f));
  EXPECT_EQ(std::pair(song->parts[0]->loopStart, song->parts[0]->loopEnd), std::pair(8.0f, 24.0f));
  EXPECT_EQ(std::pair(song->parts[1]->loopStart, song->parts[1]->loopEnd), std::pair(4.0f, 24.0f));
}

TEST(MidiSongTest, ALoopThatBeginsBehindAllEndsGoesOnToTheLastNote) {
  const auto song = read(1, 4, {{noteOn(0, 60), meta(8, 6, {']'})}, {meta(16, 6, {'['}), trackEnd(16)}});
  ASSERT_TRUE(song);
  EXPECT_EQ(std::pair(song->parts[1]->loopStart, song->parts[1]->loopEnd), std::pair(4.0f, 8.0f));
  EXPECT_EQ(std::pair(song->loopStart, song->loopEnd), std::pair(4.0f, 8.0f));
}

TEST(MidiSongTest, ChannelsOfASingleTrackSongWithoutATrackAreDropped) {
  const auto song = read(0, 1, {{event(1, {0x90, 60, 1}), event(1, {0x93, 61, 1}), tempo(0), trackEnd(0)}});
  ASSERT_TRUE(song);
  EXPECT_EQ(song->parts.at(0)->events, (Events{{9, 60, 1, 2}}));
  EXPECT_EQ(song->tempo, 0.5f);
}

TEST(MidiSongTest, DamagedSongsAreRefusedWithALine) {
  const std::vector<std::byte> good = songFile(1, 480, {{noteOn(0, 60), noteOff(480, 60)}});
  const auto changed = [&](std::size_t at, int byte) {
    auto bytes = good;
    bytes.at(at) = static_cast<std::byte>(byte);
    return bytes;
  };
  const auto track = [](const Bytes& events) { return songFile(1, 480, {{events}}); };
  struct Case {
    std::vector<std::byte> bytes;
    const char* line;
  };
  std::vector<Case> cases{
      {{}, "cannot be read"},
      {changed(0, 'X'), "bad midi header in test ='XThd"},
      {changed(14, 'X'), "bad track header in test for track 0\n"},
      {changed(11, 2), "cannot be read"},                      // a second track that is not there
      {changed(12, 0xe7), "does not count in quarter notes"},  // film frames
      {songFile(1, 0, {{noteOn(0, 60)}}), "does not count in quarter notes"},
      {track({0, 60, 100}), "without a status"},
      {track({0, 0x90, 0x80, 1}), "wrong number"},
      {track({0, 0xff, 1, 9, 'x'}), "cut short"},
      {track({0x80, 0x80, 0x80, 0x80, 0, 0x90, 60, 1}), "too long"},
  };
  for (std::size_t size = 1; size < good.size(); ++size) {
    // A track may say less than it could, but no chunk may be shorter than it says.
    cases.push_back({{good.begin(), good.begin() + static_cast<std::ptrdiff_t>(size)}, "cannot be read"});
  }

  struct Listener : Tracked {
  } listener;
  std::string lines;
  Log::onLog().subscribe(&listener, [&](const LogRecord& record) { lines += record.text; });
  Log::setPrinted(false);
  for (const auto& [bytes, line] : cases) {
    lines.clear();
    EXPECT_FALSE(readMidiSong(bytes, "test")) << line;
    EXPECT_NE(lines.find(line), std::string::npos) << lines;
  }
  Log::setPrinted(true);
}

}  // namespace
}  // namespace quav
