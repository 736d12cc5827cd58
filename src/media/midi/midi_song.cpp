/*
 * Turns the bytes of a Standard MIDI File into a MidiSong with times in quarter notes. The header
 * and the chunks of all tracks are gathered first, then each chunk is read event by event, and at
 * the end missing loop marks are filled in and events put in order. The tick count starts again
 * with each track, while tempo, first and last event and the song's loop are shared by all. Broken
 * data ends the reading by a FormatError or an early null, and readMidiSong gives null for both.
 */
#include "media/midi/midi_song.h"

#include <algorithm>
#include <cstdint>
#include <string_view>
#include <utility>

#include "base/error.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

// Far longer than any song, and short enough that its length in samples can always be worked out.
constexpr std::int64_t longestSong = std::int64_t{1} << 31;  // ticks

// Bytes in the order of the file, the most significant first. Throws when there are no more.
class ByteReader {
 public:
  // The bytes are only borrowed, so they must outlive the reader and the spans it gives out.
  explicit ByteReader(std::span<const std::byte> bytes) : at_(bytes.data()), end_(at_ + bytes.size()) {}

  bool atEnd() const { return at_ == end_; }
  int next() {
    if (atEnd()) throw FormatError("it ends in the middle of something");
    return std::to_integer<int>(*at_++);
  }
  int peek() {
    const int byte = next();
    --at_;
    return byte;
  }
  // The bytes 01 E0 give 1 * 256 + 224 = 480. More than four would push the first ones out of the
  // result.
  std::uint32_t number(int size) {
    std::uint32_t number = 0;
    for (; size > 0; --size) number = number << 8 | static_cast<std::uint32_t>(next());
    return number;
  }
  // Seven bits in each byte; all but the last have the eighth.
  std::uint32_t variableNumber() {
    // The bytes 81 48 give 1 * 128 + 72 = 200. Four bytes hold at most 268435455.
    std::uint32_t number = 0;
    for (int size = 0; size < 4; ++size) {
      const int byte = next();
      number = number << 7 | (byte & 0x7f);
      if (byte < 0x80) return number;
    }
    throw FormatError("a number is too long");
  }
  std::span<const std::byte> take(std::size_t size) {
    // Compared with what is left, because adding a huge size to at_ first could go past the end of
    // the bytes.
    if (size > static_cast<std::size_t>(end_ - at_)) throw FormatError("it is cut short");
    return {std::exchange(at_, at_ + size), size};
  }
  std::string text(std::size_t size) {
    std::string text;
    for (const std::byte byte : take(size)) {
      // Bytes from 0x80 up become a question mark whether char is signed or not.
      const char letter = static_cast<char>(byte);
      text += letter >= ' ' && letter <= '~' ? letter : '?';
    }
    return text;
  }

 private:
  const std::byte *at_, *end_;
};

class SongReader {
 public:
  SongReader(std::span<const std::byte> bytes, const std::string& name) : file_(bytes), name_(name) {}

  std::shared_ptr<const MidiSong> read() {
    if (!readHeader()) return nullptr;
    for (std::size_t i = 0; i < parts_.size(); ++i) {
      // All parts must exist before the first track is read, since a track of format 0 hands its
      // notes to parts by channel.
      parts_[i] = std::make_shared<MidiPart>();
      const std::string header = file_.text(4);
      const std::uint32_t length = file_.number(4);
      if (header != "MTrk") {
        Output::Log(MidiSong::MIDI, "bad track header in {0} for track {1}\n", name_, i);
        return nullptr;
      }
      chunks_.push_back(file_.take(length));
    }
    Output::Log(MidiSong::MIDI, "number of tracks: {0}\n", parts_.size());
    // Higher than the events expected, so that the minimum can find the first one; -1 stands for a
    // loop mark not yet seen. Both are settled in finish.
    song_->firstEvent = 999999;
    song_->loopStart = song_->loopEnd = -1;
    for (std::size_t i = 0; i < parts_.size(); ++i) readTrack(i);
    finish();
    return song_;
  }

 private:
  bool readHeader() {
    // Takes the name of the chunk and its four length bytes together; only the name is looked at.
    const std::string header = file_.text(8);
    if (!header.starts_with("MThd")) {
      Output::Log(MidiSong::MIDI, "bad midi header in {0} ='{1}'\n", name_, header);
      return false;
    }
    song_->format = static_cast<int>(file_.number(2));
    parts_.resize(file_.number(2));
    song_->quarter = static_cast<int>(file_.number(2));
    Output::Log(MidiSong::MIDI, "midi format:{0}, tracks: {1}, quarter note length {2}\n", song_->format,
                parts_.size(), song_->quarter);
    // The highest bit says that time is counted in frames of a film.
    if (song_->quarter == 0 || song_->quarter >= 0x8000)
      throw FormatError("it does not count in quarter notes");
    return true;
  }

  void readTrack(std::size_t index) {
    ByteReader data(chunks_[index]);
    int running = 0;  // the status that messages without one have
    tick_ = 0;
    while (!data.atEnd()) {
      tick_ += data.variableNumber();
      // Checked at every event, so tick_ can pass the limit by one delta at most and never
      // overflows.
      if (tick_ > longestSong) throw FormatError("it is too long");
      // After 90 3C 64, the bytes 3C 00 are again a message with status 90. The peeked byte stays
      // unread, as it is already the first parameter. At the start of a track running is 0, which
      // leads to the error below.
      const int status = data.peek() < 0x80 ? running : data.next();
      if (status >= 0xf0) {
        readOther(data, status, *parts_[index]);
      } else if (status >= 0x80) {
        running = status;
        readMessage(data, status, index);
      } else {
        throw FormatError("it has an event without a status");
      }
      // Names, marks and the end of the track count too, so the last event can lie behind the last
      // note.
      song_->firstEvent = std::min(song_->firstEvent, quarters(tick_));
      song_->lastEvent = std::max(song_->lastEvent, quarters(tick_));
    }
  }

  void readMessage(ByteReader& data, int status, std::size_t track) {
    const int command = status >> 4;
    const int param1 = data.next();
    // Commands 12 and 13 carry a single byte. Messages that are dropped below must still be read
    // in full, or the next event would begin in the wrong place.
    const int param2 = command == 12 || command == 13 ? 0 : data.next();
    if (param1 > 127 || param2 > 127) throw FormatError("it has an event with a wrong number");
    if (command != MidiEvent::noteOn && command != MidiEvent::noteOff) return;
    if (song_->format == 0) track = status & 0xf;
    // In format 0 the channel picks the part, and a channel without one is left out.
    if (track >= parts_.size()) return;
    // Notes that meet are kept apart, so that the end of one never cuts off the next.
    if (command == MidiEvent::noteOn && param2 != 0) {
      // With 480 ticks to a quarter, a note ending at tick 480 gets 479/480 and one beginning
      // there 481/480. A note on with velocity 0 counts as an end.
      parts_[track]->events.push_back({MidiEvent::noteOn, param1, param2, quarters(tick_ + 1)});
    } else {
      parts_[track]->events.push_back({MidiEvent::noteOff, param1, param2, quarters(tick_ - 1)});
    }
  }

  void readOther(ByteReader& data, int status, MidiPart& part) {
    if (status == 0xf0 || status == 0xf7) return void(data.take(data.variableNumber()));
    if (status != 0xff) return void(data.next());
    enum Meta { trackName = 0x03, marker = 0x06, tempo = 0x51 };
    const int type = data.next();
    const std::uint32_t length = data.variableNumber();
    // The whole content is taken whatever its type, so unknown types are passed over and no field
    // can read beyond its length.
    ByteReader content(data.take(length));
    if (type == trackName) part.name = content.text(length);
    // 500000 microseconds give 0.5 seconds. The last tempo read holds for the whole song.
    if (type == tempo && length == 3) {
      // None is slower than standing still.
      if (const auto micros = content.number(3); micros > 0)
        song_->tempo = static_cast<float>(micros) / 1000000;
    }
    if (type != marker || length != 1) return;
    const int sign = content.next();
    if (sign == '[') {
      part.loopStart = quarters(tick_);
      // The song's loop spans those of its tracks, from the earliest start to the latest end.
      if (song_->loopStart == -1 || part.loopStart < song_->loopStart) song_->loopStart = part.loopStart;
    } else if (sign == ']') {
      part.loopEnd = quarters(tick_);
      song_->loopEnd = std::max(song_->loopEnd, part.loopEnd);
    }
  }

  void finish() {
    song_->firstEvent = std::min(song_->firstEvent, song_->lastEvent);  // without any event
    if (song_->loopStart < 0) song_->loopStart = song_->firstEvent;
    // A loop that begins behind the last end goes on to the end of the song.
    if (song_->loopEnd < song_->loopStart) song_->loopEnd = song_->lastEvent;
    // If the song's loop is 4 to 36, a part without marks gets the same. One with only a start at
    // 40 would end before it began, so it goes on to the last event.
    for (const auto& part : parts_) {
      if (part->loopStart == -1) part->loopStart = song_->loopStart;
      if (part->loopEnd == -1) part->loopEnd = song_->loopEnd;
      if (part->loopEnd < part->loopStart) part->loopEnd = song_->lastEvent;
      if (!std::ranges::is_sorted(part->events, {}, &MidiEvent::time)) {
        // Stable, because a note from tick 10 to 12 has both its events at 11 and must still begin
        // before it ends.
        std::ranges::stable_sort(part->events, {}, &MidiEvent::time);
      }
    }
    song_->parts.assign(parts_.begin(), parts_.end());
  }

  float quarters(std::int64_t ticks) const {
    // 720 ticks at 480 to a quarter are 1.5. The header check has ruled out a division by zero.
    return static_cast<float>(ticks) / static_cast<float>(song_->quarter);
  }

  ByteReader file_;
  const std::string& name_;
  std::shared_ptr<MidiSong> song_ = std::make_shared<MidiSong>();
  std::vector<std::shared_ptr<MidiPart>> parts_;
  std::vector<std::span<const std::byte>> chunks_;
  std::int64_t tick_ = 0;
};

}  // namespace

std::shared_ptr<const MidiSong> readMidiSong(std::span<const std::byte> bytes, const std::string& name) {
  try {
    return SongReader(bytes, name).read();
  } catch (const FormatError& error) {
    Output::LogError(MidiSong::MIDI, "The song {} cannot be read: {}", name, error.what());
    return nullptr;
  }
}

}  // namespace quav
