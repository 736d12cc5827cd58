#include <glib.h>  // before smf.h, which includes it as if it were C
//
#include <smf.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "base/log.h"
#include "compare.h"
#include "engine/assets/files.h"
#include "media/midi/midi_song.h"

// Reading a song of 10,000 notes from memory, against libsmf.
namespace quav {
namespace {

std::vector<std::byte> longSong() {
  const std::unique_ptr<smf_t, decltype(&smf_delete)> song(smf_new(), smf_delete);
  if (smf_set_ppqn(song.get(), 480) != 0) std::abort();
  for (int i = 0; i < 10; ++i) {
    smf_track_t* track = smf_track_new();
    smf_add_track(song.get(), track);
    for (int note = 0; note < 1000; ++note) {
      const int pitch = 40 + note * 7 % 50;
      smf_track_add_event_delta_pulses(track, smf_event_new_from_bytes(0x90, pitch, 90), 0);
      smf_track_add_event_delta_pulses(track, smf_event_new_from_bytes(0x80, pitch, 0), 240);
    }
  }
  const auto file = std::filesystem::temp_directory_path() / ("quav_bench_song_" + std::to_string(getpid()));
  if (smf_save(song.get(), file.c_str()) != 0) std::abort();
  std::vector<std::byte> bytes = readFile(file);
  std::filesystem::remove(file);
  return bytes;
}

}  // namespace
}  // namespace quav

int main() {
  using namespace quav;
  Log::setPrinted(false);
  std::vector<std::byte> bytes = longSong();
  constexpr int times = 20;
  std::size_t ours = 0, theirs = 0;
  compare(
      "20 songs of 10,000 notes", 15,
      [&] {
        ours = 0;
        for (int i = 0; i < times; ++i) {
          const auto song = readMidiSong(bytes, "song");
          for (const auto& part : song->parts) ours += part->events.size();
        }
      },
      [&] {
        theirs = 0;
        for (int i = 0; i < times; ++i) {
          smf_t* song = smf_load_from_memory(bytes.data(), static_cast<int>(bytes.size()));
          for (int track = 1; track <= song->number_of_tracks; ++track) {
            theirs += smf_get_track_by_number(song, track)->number_of_events - 1;  // that of its end
          }
          smf_delete(song);
        }
      });
  return ours == theirs ? EXIT_SUCCESS : EXIT_FAILURE;
}
