#include <fmt/format.h>

#include <cmath>
#include <filesystem>
#include <map>
#include <numeric>
#include <set>

#include "base/text.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "engine/audio/audio_clip.h"
#include "media/midi/midi_song.h"
#include "tools/content_builder/score.h"
#include "tools/content_builder/synthesiser.h"

namespace quav {
namespace {

Value json(std::string_view text) { return parseJson(std::as_bytes(std::span(text))); }

TEST(ScoreTest, BecomesASongWithATrackForEachSinger) {
  const auto song = readMidiSong(writeMidi(json(R"({"name": "Test", "tempo": 100, "singers": [
    {"name": "Hum", "moves": "Hum moves", "form": "1 a 1", "phrases": {"a": ["C4 - E4+G4! . | Bb3 A3 . ."]}},
    {"name": "Bell", "rings": true, "form": "a 2 a", "phrases": {"a": ["C5 . D5? ."]}}]})")),
                                 "test");
  ASSERT_TRUE(song);
  ASSERT_EQ(song->parts.size(), 4u);
  EXPECT_EQ(song->parts[0]->name, "Test");
  EXPECT_FLOAT_EQ(song->tempo, 0.6f);
  EXPECT_EQ(song->lastEvent, 16);

  const MidiPart& hum = *song->parts[1];
  EXPECT_EQ(hum.name, "Hum");
  EXPECT_EQ(std::pair(hum.loopStart, hum.loopEnd), std::pair(4.0f, 12.0f));
  const struct {
    int type, note;
    float time;
  } expected[]{{9, 60, 4}, {8, 60, 6}, {9, 64, 6}, {9, 67, 6}, {8, 64, 7},
               {9, 58, 8}, {8, 58, 9}, {9, 57, 9}, {8, 57, 10}};
  ASSERT_EQ(hum.events.size(), std::size(expected));
  for (std::size_t i = 0; i < hum.events.size(); ++i) {
    EXPECT_EQ(hum.events[i].type, expected[i].type) << i;
    EXPECT_EQ(hum.events[i].param1, expected[i].note) << i;
    EXPECT_NEAR(hum.events[i].time, expected[i].time, 0.02) << i;
  }
  EXPECT_GT(hum.events[3].param2, hum.events[2].param2) << "an accent";

  const MidiPart& bell = *song->parts[2];
  EXPECT_EQ(std::pair(bell.loopStart, bell.loopEnd), std::pair(0.0f, 16.0f));
  EXPECT_EQ(bell.events.size(), 4u) << "which nothing ends";

  const MidiPart& moves = *song->parts[3];
  EXPECT_EQ(moves.name, "Hum moves");
  std::vector<int> gestures;
  for (const MidiEvent& event : moves.events) {
    if (event.type == MidiEvent::noteOn) gestures.push_back(event.param1);
  }
  EXPECT_EQ(gestures, (std::vector{2, 2, 2, 2}));
}

TEST(ScoreTest, MistakesAreNamed) {
  const std::pair<const char*, const char*> cases[]{
      {"C4 . . . . . .", "Hum, bar 2: a bar cannot have 7 steps"},
      {". - . .", "Hum, bar 2: there is no note to hold"},
      {"H4 . . .", "Hum, bar 2: there is no note H4"},
      {"C . . .", "Hum, bar 2: there is no note C"},
      {"G#9 . . .", "Hum, bar 2: there is no note G#9"},
      {"! . . .", "Hum, bar 2: there is no note "},
  };
  for (const auto& [bar, problem] : cases) {
    const Value score = json(
        fmt::format(R"({{"singers": [{{"name": "Hum", "form": "1 a", "phrases": {{"a": ["{}"]}}}}]}})", bar));
    try {
      writeMidi(score);
      ADD_FAILURE() << bar;
    } catch (const Error& error) {
      EXPECT_STREQ(error.what(), problem);
    }
  }
}

TEST(SynthesiserTest, SingsInTuneAndWithoutClicks) {
  const Value patch =
      json(R"({"notes": "A2 A4", "seconds": 0.5, "loudness": -20, "attack": 0.02, "release": 0.1,
    "throat": {"level": 1, "mouth": [{"vowel": "u"}]}, "room": 0.1})");
  EXPECT_EQ(voiceNotes(patch), (std::vector{45, 69}));
  const auto notes = singNotes(patch);
  ASSERT_EQ(notes.size(), 2u);
  EXPECT_EQ(notes[0].sound, singNotes(patch)[0].sound) << "always the same";
  for (const auto& [number, sound] : notes) {
    const auto clip = readAudioClip(sound, "note");
    ASSERT_TRUE(clip);
    const auto& samples = clip->samples()->left;
    float largest = 0, step = 0;
    for (std::size_t i = 1; i < samples.size(); ++i) {
      largest = std::max(largest, std::abs(samples[i]));
      step = std::max(step, std::abs(samples[i] - samples[i - 1]));
    }
    EXPECT_GT(largest, 0.1f);
    EXPECT_LT(largest, 0.9f);
    EXPECT_LT(step, 0.1f);
    EXPECT_LT(std::abs(samples.front()) + std::abs(samples.back()), 0.001f);
    // One period later the sound is nearly the same, half a period later it is not.
    const auto likeness = [&](double shift) {
      const auto middle = samples.begin() + 12000;
      return std::inner_product(middle, middle + 4800, middle + std::lround(shift), 0.0f) /
             std::inner_product(middle, middle + 4800, middle, 0.0f);
    };
    const double period = 48000 / (number == 45 ? 110.0 : 440.0);
    EXPECT_GT(likeness(period), 0.95f);
    EXPECT_LT(likeness(period / 2), 0.5f);
  }
}

// The longest time from one note of a part to its next, when the song is repeated.
float longestRest(const MidiSong& song, const MidiPart& part) {
  std::vector<float> notes;
  for (const MidiEvent& event : part.events) {
    if (event.type == MidiEvent::noteOn) notes.push_back(event.time);
  }
  float longest = notes.front() + song.lastEvent - notes.back();
  for (std::size_t i = 1; i < notes.size(); ++i) longest = std::max(longest, notes[i] - notes[i - 1]);
  return longest * song.tempo;
}

// Of the content that is shipped: nobody stays silent for want of a sample, and a new monster is soon heard.
TEST(IslandSongTest, EverySingerHasAllNotesOfItsPartAndIsSoonHeard) {
  std::map<std::string, std::set<int>> voices;
  for (const auto& entry : std::filesystem::directory_iterator("content/voices")) {
    if (entry.path().extension() != ".json") continue;
    const std::string file = entry.path().filename().string();
    const auto notes = voiceNotes(parseJson(readFile(entry.path())));
    voices[file.substr(0, file.find_first_of("._"))].insert(notes.begin(), notes.end());
  }
  std::map<std::string, int> singers;
  for (const auto& entry : std::filesystem::directory_iterator("content/song")) {
    const std::string file = entry.path().filename().string();
    const auto song = readMidiSong(writeMidi(parseJson(readFile(entry.path()))), file);
    ASSERT_TRUE(song);
    EXPECT_GE(song->lastEvent, 32 * 4);
    for (const auto& part : song->parts) {
      const auto voice = voices.find(toLower(part->name));
      if (voice == voices.end()) continue;
      ++singers[file];
      EXPECT_LT(longestRest(*song, *part), 6) << part->name << " in " << file;
      const Value monster = parseJson(readFile("content/monsters/" + voice->first + ".monster.json"));
      std::set<int> known;
      for (const Value& note : monster.table()["NoteConfig"].table()["notes"].list()) {
        known.insert(static_cast<int>(note.table()["note"].integer()));
      }
      for (const MidiEvent& event : part->events) {
        EXPECT_TRUE(voice->second.contains(event.param1) && known.contains(event.param1))
            << part->name << " cannot sing " << event.param1 << " of " << file;
      }
    }
  }
  EXPECT_EQ(singers,
            (std::map<std::string, int>{
                {"hush_atoll.score.json", 7}, {"island.score.json", 15}, {"star_rest.score.json", 6}}));
}

}  // namespace
}  // namespace quav
