#include "tools/content_builder/score.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <random>
#include <string>
#include <string_view>
#include <utility>

#include "base/ordered_map.h"
#include "base/type.h"
#include "tools/content_builder/source_error.h"

namespace quav {
namespace {

constexpr int quarter = 480;  // ticks
constexpr int beats = 4;      // in a bar
constexpr int bar = beats * quarter;

struct Singer {
  static void describe(TypeBuilder<Singer>& type) {
    type.fields<&Singer::name, &Singer::moves, &Singer::loudness, &Singer::rings, &Singer::phrases,
                &Singer::form>();
  }
  std::string name;
  std::string moves;  // the track of gestures
  int loudness = 90;
  bool rings = false;  // notes die away by themselves and are never cut
  OrderedMap<std::string, std::vector<std::string>> phrases;
  std::string form;
};

struct Score {
  static void describe(TypeBuilder<Score>& type) {
    type.fields<&Score::name, &Score::tempo, &Score::swing, &Score::singers>();
  }
  std::string name;
  float tempo = 120;  // quarter notes a minute
  float swing = 0.5;  // where the middle of a beat falls
  std::vector<Singer> singers;
};

struct Note {
  struct Pitch {
    int number;
    float accent;
  };
  int start, end;              // ticks
  std::vector<Pitch> pitches;  // at once
};

std::vector<std::string_view> split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (!text.empty()) {
    const auto end = std::min(text.find(separator), text.size());
    if (end > 0) parts.push_back(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return parts;
}

// One singer's notes, in straight time.
class Reader {
 public:
  explicit Reader(const Singer& singer) {
    for (const std::string_view name : split(singer.form, ' ')) {
      int silentBars = 0;
      if (std::from_chars(name.data(), name.data() + name.size(), silentBars).ec == std::errc()) {
        time_ += silentBars * bar;
        continue;
      }
      const auto* phrase = singer.phrases.find(std::string(name));
      if (!phrase) throw WordError(singer.form, fmt::format("{} has no phrase {}", singer.name, name));
      if (notes.empty()) loopStart = time_;
      for (const std::string& line : *phrase) {
        try {
          for (const std::string_view steps : split(line, '|')) readBar(split(steps, ' '));
        } catch (const Error& error) {
          throw WordError(line, fmt::format("{}, bar {}: {}", singer.name, time_ / bar + 1, error.what()));
        }
      }
      loopEnd = time_;
    }
    end = time_;
  }

  std::vector<Note> notes;
  int loopStart = 0, loopEnd = 0, end = 0;  // from the first phrase to the last

 private:
  void readBar(const std::vector<std::string_view>& steps) {
    const int count = static_cast<int>(steps.size());
    if (count == 0 || bar % count != 0) {
      throw FormatError(fmt::format("a bar cannot have {} steps", count));
    }
    for (const std::string_view step : steps) {
      const int end = time_ + bar / count;
      if (step == "-") {
        if (notes.empty() || notes.back().end != time_) {
          throw FormatError("there is no note to hold");
        }
        notes.back().end = end;
      } else if (step != ".") {
        notes.push_back(readNote(step, end));
      }
      time_ = end;
    }
  }

  Note readNote(std::string_view step, int end) const {
    Note note{time_, end, {}};
    for (std::string_view name : split(step, '+')) {
      const float accent = name.ends_with('!') ? 1.2f : name.ends_with('?') ? 0.65f : 1;
      if (accent != 1) name.remove_suffix(1);
      note.pitches.push_back({noteNumber(name), accent});
    }
    if (note.pitches.empty()) throw FormatError(fmt::format("there is no note {}", step));
    return note;
  }

  int time_ = 0;
};

// One track of the file.
class Track {
 public:
  void add(int time, std::vector<int> bytes) { events_.push_back({time, std::move(bytes)}); }
  void text(int time, int type, std::string_view text) {
    std::vector<int> bytes{0xff, type, static_cast<int>(text.size())};
    if (text.size() > 127) throw FormatError("a name is too long");
    bytes.insert(bytes.end(), text.begin(), text.end());
    add(time, std::move(bytes));
  }
  void name(std::string_view name) { text(0, 0x03, name); }
  void loop(int start, int end) {
    text(start, 0x06, "[");
    text(end, 0x06, "]");
  }
  void noteOn(int time, int pitch, int velocity) { add(time, {0x90, pitch, velocity}); }
  void noteOff(int time, int pitch) { add(time, {0x80, pitch, 0}); }

  // Ends at the song's end, so that the song has a length of its own.
  std::vector<std::byte> write(int end) {
    std::ranges::stable_sort(events_, {}, &Event::time);
    add(end, {0xff, 0x2f, 0});
    std::vector<std::byte> out;
    int time = 0;
    for (const auto& [at, bytes] : events_) {
      const int delta = at - std::exchange(time, at);
      for (int shift = 21; shift > 0; shift -= 7) {
        if (delta >> shift) out.push_back(std::byte(0x80 | (delta >> shift & 0x7f)));
      }
      out.push_back(std::byte(delta & 0x7f));
      for (const int byte : bytes) out.push_back(std::byte(byte));
    }
    return out;
  }

 private:
  struct Event {
    int time;
    std::vector<int> bytes;
  };
  std::vector<Event> events_;
};

void append(std::vector<std::byte>& file, std::uint32_t number, int size) {
  for (int shift = 8 * (size - 1); shift >= 0; shift -= 8) file.push_back(std::byte(number >> shift & 0xff));
}
void append(std::vector<std::byte>& file, std::string_view text) {
  for (const char letter : text) file.push_back(std::byte(letter));
}

// Nobody sings like a machine: the first half of a beat may be longer than the second, notes come a little
// late, and none is quite as loud as the last.
class Player {
 public:
  explicit Player(const Score& score, const Singer& singer) : score_(score), singer_(singer) {
    std::seed_seq seed(singer.name.begin(), singer.name.end());
    random_.seed(seed);
  }

  int timeOf(int straight) const {
    const float beat = static_cast<float>(straight % quarter) / quarter;
    const float swung = beat < 0.5f ? 2 * beat * score_.swing : 1 - 2 * (1 - beat) * (1 - score_.swing);
    return straight / quarter * quarter + static_cast<int>(std::lround(swung * quarter));
  }
  int lateness() { return static_cast<int>(random_() % 9); }
  int velocityOf(const Note::Pitch& pitch, int start) {
    const float pulse = start % bar == 0 ? 1.06f : start % quarter == 0 ? 1.0f : 0.94f;
    const float chance = 0.95f + 0.1f * static_cast<float>(random_() % 1000) / 1000;
    const float velocity = static_cast<float>(singer_.loudness) * pitch.accent * pulse * chance;
    return std::clamp(static_cast<int>(std::lround(velocity)), 1, 127);
  }

 private:
  const Score& score_;
  const Singer& singer_;
  std::minstd_rand random_;
};

Track voiceTrack(const Score& score, const Singer& singer, const Reader& part) {
  Track track;
  track.name(singer.name);
  track.loop(part.loopStart, part.loopEnd);
  Player player(score, singer);
  for (const Note& note : part.notes) {
    const int start = player.timeOf(note.start) + player.lateness();
    for (const Note::Pitch& pitch : note.pitches) {
      track.noteOn(start, pitch.number, player.velocityOf(pitch, note.start));
    }
    // The end of one note ends all, so those of a chord share it.
    if (!singer.rings) track.noteOff(player.timeOf(note.end), note.pitches.front().number);
  }
  return track;
}

// The singer's gestures: 1 for a short note, 2 for a long one, 3 for a run of quick ones.
Track gestureTrack(const Score& score, const Singer& singer, const Reader& part) {
  constexpr int quick = quarter / 2, shortest = quarter / 2, isLong = quarter;
  Track track;
  track.name(singer.moves);
  track.loop(part.loopStart, part.loopEnd);
  const Player player(score, singer);
  const auto& notes = part.notes;
  for (std::size_t i = 0; i < notes.size();) {
    std::size_t next = i + 1;
    while (next < notes.size() && notes[next].start - notes[next - 1].start < quick) ++next;
    const int start = notes[i].start;
    const int limit = next < notes.size() ? notes[next].start : part.end;
    const int end = std::min(limit, std::max(notes[next - 1].end, start + shortest));
    const int gesture = next - i > 1 ? 3 : end - start >= isLong ? 2 : 1;
    track.noteOn(player.timeOf(start), gesture, 100);
    // Nobody sits down between two notes.
    track.noteOff(player.timeOf(limit - end < quarter ? limit : end), gesture);
    i = next;
  }
  return track;
}

}  // namespace

int noteNumber(const std::string_view text) {
  std::string_view name = text;
  constexpr std::string_view letters = "C D EF G A B";
  const auto key = name.empty() ? letters.npos : letters.find(name[0]);
  int octave = 0;
  if (key != letters.npos && name[0] != ' ') {
    int number = static_cast<int>(key);
    name.remove_prefix(1);
    if (name.starts_with('b')) --number;
    if (name.starts_with('#')) ++number;
    if (name.starts_with('b') || name.starts_with('#')) name.remove_prefix(1);
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), octave);
    number += 12 * (octave + 1);
    if (error == std::errc() && end == name.data() + name.size() && octave < 10 && number >= 0 &&
        number < 128) {
      return number;
    }
  }
  throw FormatError(fmt::format("there is no note {}", text));
}

std::vector<std::byte> writeMidi(const Value& value) {
  Score score;
  FieldContext context;
  FieldTraits<Score>::read(score, value, context);
  if (!(score.tempo >= 20 && score.tempo <= 400)) throw ArgumentError("no song has that tempo");
  if (!(score.swing >= 0.5f && score.swing < 0.8f)) throw ArgumentError("no song swings like that");

  std::vector<Reader> parts;
  int end = 0;
  for (const Singer& singer : score.singers) end = std::max(end, parts.emplace_back(singer).end);

  // Nobody's gestures may stand in the first track, so that one belongs to the song itself.
  Track conductor;
  conductor.name(score.name);
  const int tempo = static_cast<int>(std::lround(60e6 / score.tempo));
  conductor.add(0, {0xff, 0x51, 3, tempo >> 16 & 0xff, tempo >> 8 & 0xff, tempo & 0xff});
  std::vector<Track> tracks{std::move(conductor)};
  for (std::size_t i = 0; i < parts.size(); ++i)
    tracks.push_back(voiceTrack(score, score.singers[i], parts[i]));
  for (std::size_t i = 0; i < parts.size(); ++i) {
    if (!score.singers[i].moves.empty()) tracks.push_back(gestureTrack(score, score.singers[i], parts[i]));
  }

  std::vector<std::byte> file;
  append(file, "MThd");
  append(file, 6, 4);
  append(file, 1, 2);
  append(file, static_cast<std::uint32_t>(tracks.size()), 2);
  append(file, quarter, 2);
  for (Track& track : tracks) {
    const std::vector<std::byte> bytes = track.write(end);
    append(file, "MTrk");
    append(file, static_cast<std::uint32_t>(bytes.size()), 4);
    file.insert(file.end(), bytes.begin(), bytes.end());
  }
  return file;
}

}  // namespace quav
