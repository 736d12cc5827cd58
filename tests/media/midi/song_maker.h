#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

namespace quav {

// Standard MIDI Files by hand. Times in a track are the steps from one event to the next.
using Bytes = std::vector<int>;

inline void append(Bytes& to, const Bytes& bytes) { to.insert(to.end(), bytes.begin(), bytes.end()); }
inline Bytes letters(std::string_view text) { return {text.begin(), text.end()}; }

inline Bytes step(int ticks) {
  Bytes bytes;
  for (int shift = 14; shift > 0; shift -= 7) {
    if (ticks >> shift) bytes.push_back(0x80 | (ticks >> shift & 0x7f));
  }
  bytes.push_back(ticks & 0x7f);
  return bytes;
}
inline Bytes event(int ticks, const Bytes& content) {
  Bytes bytes = step(ticks);
  append(bytes, content);
  return bytes;
}
inline Bytes meta(int ticks, int type, const Bytes& content) {
  Bytes bytes = event(ticks, {0xff, type});
  append(bytes, step(static_cast<int>(content.size())));
  append(bytes, content);
  return bytes;
}
inline Bytes trackName(std::string_view name) { return meta(0, 3, letters(name)); }
inline Bytes tempo(int micros) {
  return meta(0, 0x51, {micros >> 16 & 255, micros >> 8 & 255, micros & 255});
}
inline Bytes noteOn(int ticks, int note, int velocity = 100) { return event(ticks, {0x90, note, velocity}); }
inline Bytes noteOff(int ticks, int note) { return event(ticks, {0x80, note, 0}); }
inline Bytes trackEnd(int ticks) { return meta(ticks, 0x2f, {}); }

inline std::vector<std::byte> songFile(int format, int division,
                                       const std::vector<std::vector<Bytes>>& tracks) {
  Bytes file = letters("MThd");
  const int count = static_cast<int>(tracks.size());
  append(file, {0, 0, 0, 6, 0, format, count >> 8, count & 255, division >> 8, division & 255});
  for (const auto& events : tracks) {
    Bytes track;
    for (const Bytes& event : events) append(track, event);
    const int size = static_cast<int>(track.size());
    append(file, letters("MTrk"));
    append(file, {0, size >> 16 & 255, size >> 8 & 255, size & 255});
    append(file, track);
  }
  std::vector<std::byte> bytes;
  for (const int byte : file) bytes.push_back(static_cast<std::byte>(byte));
  return bytes;
}

}  // namespace quav
