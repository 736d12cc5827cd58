#include "app/options.h"

#include <functional>
#include <map>
#include <string_view>

#include "base/error.h"
#include "base/numbers.h"

namespace quav {

const char* Options::usage() {
  return R"(quav [OPTION...]
  --scene NAME    what to show: MainGame, island, stage, gallery, sign_in (MainGame)
  --input FILE    plays the game by a script, see docs/plays.md
  --screen SIZE   phone, wide, tablet or a size like 1600x720 (wide)
  --language CODE en, de (that of the system; en with --offscreen)
  --link URL      goes where a link into the game leads, such as vyk://game/store?id=monster; when the game
                  runs already, it goes there
  --register      puts the game into this user's desktop menu and lets it open vyk links; --unregister undoes it
  --metrics FILE  writes what the game reports about its player, a line for each event
  --server URL    plays against a game server, see docs/server.md
  --frames N      ends after N frames
  --offscreen     without a window, in simulated time; needs --frames or --input
  --data FOLDER   keeps the game there, where the next start goes on; off screen nothing is kept otherwise
  --fps N         frames in a simulated second (60, or what the game aims at)
  --shot FILE     writes the last frame as a PNG picture
  --sound FILE    writes what was heard as a WAV file; needs --offscreen
  --verbose       tells what the game does all the time, too
  --help          this text
)";
}

Options Options::parse(int count, char** words) {
  Options options;
  const std::map<std::string_view, std::function<void()>> switches{
      {"--help", [&] { options.help = true; }},
      {"--offscreen", [&] { options.offscreen = true; }},
      {"--verbose", [&] { options.verbose = true; }},
      {"--register", [&] { options.isRegistered = true; }},
      {"--unregister", [&] { options.isRegistered = false; }},
  };
  const std::map<std::string_view, std::function<void(const char*)>> settings{
      {"--scene", [&](const char* value) { options.scene = value; }},
      {"--screen", [&](const char* value) { options.screen = value; }},
      {"--language", [&](const char* value) { options.language = value; }},
      {"--link", [&](const char* value) { options.link = value; }},
      {"--metrics", [&](const char* value) { options.metrics = value; }},
      {"--server", [&](const char* value) { options.server = value; }},
      {"--input", [&](const char* value) { options.input = value; }},
      {"--data", [&](const char* value) { options.data = value; }},
      {"--frames", [&](const char* value) { options.frames = parseNumber<int>(value); }},
      {"--fps", [&](const char* value) { options.framesPerSecond = parseNumber<double>(value); }},
      {"--shot", [&](const char* value) { options.shot = value; }},
      {"--sound", [&](const char* value) { options.sound = value; }},
  };

  for (int i = 1; i < count; ++i) {
    const std::string_view word = words[i];
    options.isPlain &= word == "--link" || word.starts_with("vyk");
    if (word.starts_with("vyk")) {
      options.link = word;  // as the desktop hands it over
    } else if (const auto found = switches.find(word); found != switches.end()) {
      found->second();
    } else if (const auto setting = settings.find(word); setting == settings.end()) {
      throw ArgumentError("there is no option " + std::string(word));
    } else if (++i == count) {
      throw ArgumentError(std::string(word) + " needs a value");
    } else {
      try {
        setting->second(words[i]);
      } catch (const Error& error) {
        throw ArgumentError(std::string(word) + ": " + error.what());
      }
    }
  }

  if (options.frames < 0 || !(options.framesPerSecond.value_or(60) >= 1))
    throw ArgumentError("frames and fps start at 1");
  if (options.offscreen && options.frames == 0 && !options.input) {
    throw ArgumentError("--offscreen needs --frames or --input");
  }
  if (options.sound && !options.offscreen) throw ArgumentError("--sound needs --offscreen");
  return options;
}

}  // namespace quav
