#include <fmt/format.h>

#include <charconv>

#include "base/error.h"
#include "base/log.h"
#include "base/text.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "media/midi/midi_track_instance.h"

namespace quav {
namespace {

// Its samples: those of "voices/tokk" and of "voices/tokk_shaker" are Tokk's.
MidiNoteTrackConfig voiceOf(Assets& assets, const std::string& singer) {
  MidiNoteTrackConfig config{singer, {}};
  const auto voices = assets.bundle("voices");
  if (!voices) throw NotFoundError("the content has no voices");
  for (const std::string& path : voices->paths()) {
    const auto slash = path.rfind('/');
    int note = 0;
    const bool isNote =
        std::from_chars(path.data() + slash + 1, path.data() + path.size(), note).ec == std::errc();
    const std::string voice = path.substr(0, slash), own = "voices/" + toLower(singer);
    if (isNote && (voice == own || voice.starts_with(own + "_"))) {
      config.notes.push_back({assets.find<AudioClip>(path), note});
    }
  }
  return config;
}

void sing(const std::string& content, const std::string& song, const std::string& target, double seconds,
          const std::vector<std::string>& singers) {
  Engine engine({.sound = EngineOptions::Sound::mixed, .content = content});
  const auto manager = MidiManager::Instance();
  Log::setPrinted(false);  // much of the content is for those who also see it
  const auto asset = engine.assets().find<BytesAsset>(song);
  Log::setPrinted(true);
  if (!asset) throw NotFoundError("there is no song " + song);
  manager->Load(*asset, -0.1, false);
  for (const std::string& singer : singers) {
    auto& instance = engine.scene().create(singer).add<MidiTrackInstance>();
    instance.NoteConfig = voiceOf(engine.assets(), singer);
    instance.AnimConfig.emplace();
    instance.Init();
    if (!instance.audiotrack()) throw ArgumentError("nothing was written");  // the log says why
  }
  engine.audio().recordTo(target);
  manager->Play();
  for (double time = 0; time < seconds; time += 0.02) engine.frame(0.02);
}

}  // namespace
}  // namespace quav

int main(int count, char** arguments) {
  if (count < 6) {
    fmt::print(stderr,
               "usage: {} CONTENT SONG TARGET.wav SECONDS SINGER...\n"
               "Sings a song from built content, such as song/island, into a file.\n",
               arguments[0]);
    return 2;
  }
  try {
    double seconds = 0;
    const std::string_view text = arguments[4];
    std::from_chars(text.data(), text.data() + text.size(), seconds);
    quav::sing(arguments[1], arguments[2], arguments[3], seconds, {arguments + 5, arguments + count});
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "sing: {}\n", error.what());
    return 1;
  }
}
