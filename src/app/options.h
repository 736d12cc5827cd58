#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace quav {

// What the command line asks for.
struct Options {
  std::optional<std::string> scene;  // the island unless a play begins with another
  std::optional<std::string> screen, language;
  std::optional<std::string> server;  // its address; without one the game agrees with itself
  bool offscreen = false;
  bool verbose = false;  // prints what is routine, too
  bool help = false;
  int frames = 0;                         // the scene ends after so many; 0 goes on until the player leaves
  std::optional<double> framesPerSecond;  // 60 unless the game aims at another rate
  std::optional<std::filesystem::path> shot, sound, input, metrics;
  std::optional<std::filesystem::path> data;  // the user's own in a window, none off screen
  std::optional<std::string> link;            // from outside, to a place in the game
  std::optional<bool> isRegistered;           // whether the desktop shall know the game
  bool isPlain = true;                        // nothing else is asked for than to play, or to follow a link

  static const char* usage();
  // Throws ArgumentError with a line for the user.
  static Options parse(int count, char** words);
};

}  // namespace quav
