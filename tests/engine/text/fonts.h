#pragma once

#include <fstream>
#include <iterator>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/font.h"

namespace quav {

inline std::vector<char> fontFile(const std::string& name) {
  std::ifstream file("content/fonts/" + name, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

inline std::shared_ptr<Font> loadFont(const std::string& name) {
  const std::vector<char> bytes = fontFile(name);
  return Font::decode(std::as_bytes(std::span(bytes)), name);
}

// The game's letters, with the other scripts behind them.
inline std::shared_ptr<Font> gameFont() {
  static const auto font =
      loadFont("QuavRound-ExtraBold.otf")
          ->withFallbacks({loadFont("DejaVuSans-Bold.ttf"), loadFont("Mplus1-ExtraBold.otf"),
                           loadFont("NanumSquareRoundEB.ttf")});
  return font;
}

}  // namespace quav
