#include "engine/text/font.h"

#include <algorithm>
#include <filesystem>
#include <random>

#include "base/log.h"
#include "engine/assets/engine_kinds.h"
#include "engine/scene/component_types.h"
#include "engine/text/fonts.h"
#include "engine/text/text_layout.h"

namespace quav {
namespace {

TEST(FontTest, RefusesWhatIsNoFontWithALogLine) {
  struct Listener : Tracked {
    int lines = 0;
  } listener;
  Log::onLog().subscribe(&listener, [&](const LogRecord&) { ++listener.lines; });
  const std::vector<char> whole = fontFile("QuavRound-ExtraBold.otf");
  const std::vector<char> start(whole.begin(), whole.begin() + 100);
  for (const auto& bytes : {std::vector<char>{}, std::vector<char>(5000, 'x'), start}) {
    EXPECT_FALSE(Font::decode(std::as_bytes(std::span(bytes)), "broken"));
  }
  EXPECT_EQ(listener.lines, 3);
}

// What is damaged further inside may still load; drawing with it must stay within bounds.
TEST(FontTest, SurvivesDamagedFiles) {
  Log::setPrinted(false);
  std::mt19937 random(7);
  int loaded = 0;
  for (const char* name : {"QuavRound-ExtraBold.otf", "DejaVuSans-Bold.ttf"}) {
    const std::vector<char> whole = fontFile(name);
    for (int round = 0; round < 40; ++round) {
      std::vector<char> bytes = whole;
      if (round % 4 == 0) bytes.resize(bytes.size() / 40 * static_cast<std::size_t>(round + 1));
      for (int i = 0; i < 2 << round % 10; ++i) bytes[random() % bytes.size()] = static_cast<char>(random());
      const auto font = Font::decode(std::as_bytes(std::span(bytes)), name);
      if (!font) continue;
      ++loaded;
      const TextLayout layout = layOutText("Hatch Äffin 12 \u05d0\u0644\u0627", {.font = font}, {200, 100});
      for (const auto& glyph : layout.glyphs) glyph.font->draw(glyph.index, {.pixels = 30, .bold = true});
    }
  }
  Log::setPrinted(true);
  EXPECT_GT(loaded, 10);
}

TEST(FontTest, DrawsInsideItsPictureAndShiftsByPartsOfAPixel) {
  const auto font = loadFont("QuavRound-ExtraBold.otf");
  const TextLayout layout = layOutText("l", {.font = font}, {});
  const auto weigh = [&](float shift) {  // where the middle of the stem lies
    const Font::Picture picture = font->draw(layout.glyphs.at(0).index, {.pixels = 20, .shift = shift});
    double sum = 0, weight = 0;
    for (std::size_t i = 0; i < picture.coverage.size(); ++i) {
      sum += picture.coverage[i];
      weight += picture.coverage[i] *
                (picture.left + static_cast<double>(i % static_cast<std::size_t>(picture.width)));
    }
    return weight / sum;
  };
  EXPECT_NEAR(weigh(0.5f) - weigh(0), 0.5, 0.03);
  EXPECT_NEAR(weigh(0.25f) - weigh(0), 0.25, 0.03);
}

TEST(FontTest, ATypefaceOfTheContentNamesItsFallbacks) {
  struct Fonts : ContentContext {
    std::shared_ptr<Asset> asset(const std::string& path, const Type&) override {
      const std::string file = "content/" + path;
      return loadFont(path.substr(6) + (std::filesystem::exists(file + ".otf") ? ".otf" : ".ttf"));
    }
  } fonts;
  AssetKinds kinds;
  const ComponentTypes types;
  registerEngineKinds(kinds, types);
  for (const char* name : {"text", "title"}) {
    const std::vector<char> json = fontFile(std::string(name) + ".typeface.json");
    const auto made =
        kinds.find("typeface")->decode({name, std::as_bytes(std::span(json)), Table(), nullptr, fonts});
    const auto font = std::dynamic_pointer_cast<Font>(made);
    ASSERT_TRUE(font);
    for (const char32_t letter : U"éЖΩשش島몬怪กี่") {
      const auto has = [&](const auto& fallback) { return fallback->has(letter); };
      EXPECT_TRUE(!letter || font->has(letter) || std::ranges::any_of(font->fallbacks(), has))
          << std::uint32_t{letter};
    }
  }
}

TEST(FontTest, AReleasedFontDrawsNothing) {
  const auto font = loadFont("QuavRound-ExtraBold.otf");
  font->release();
  const TextLayout layout = layOutText("abc", {.font = font}, {});
  for (const auto& glyph : layout.glyphs)
    EXPECT_TRUE(font->draw(glyph.index, {.pixels = 20}).coverage.empty());
}

}  // namespace
}  // namespace quav
