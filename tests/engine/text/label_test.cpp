#include "engine/text/label.h"

#include <cstdlib>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/text/fonts.h"
#include "engine/text/text_input.h"
#include "engine/text/typewriter.h"

namespace quav {
namespace {

class LabelTest : public testing::Test {
 public:
  Engine engine;
  SceneObject& object = engine.scene().create("label");
  Label& label = object.add<Label>();

  LabelTest() {
    label.setFont(gameFont());
    label.setFontSize(20);
  }
  std::vector<Quads::Quad> drawn(std::size_t runs = 1) {
    Quads quads;
    label.fill(quads);
    EXPECT_EQ(quads.runs().size(), runs);
    return quads.runs().empty() ? std::vector<Quads::Quad>{} : quads.runs().front().quads;
  }
};

TEST_F(LabelTest, ResizesAtOnceWhereTheTextDecides) {
  label.setSize({10, 10});
  label.setOverflow(Overflow::resizeFreely);
  label.setText("Feed");
  const int width = label.width();
  EXPECT_GT(width, 25);
  EXPECT_GE(label.height(), 20);
  label.setText("Feed Feed");
  EXPECT_GT(label.width(), 2 * width);

  label.setOverflow(Overflow::shrink);
  label.setSize({width, 30});
  EXPECT_LE(label.printedSize().x, static_cast<float>(width)) << "a new size of the widget counts too";
  EXPECT_EQ(label.width(), width);
}

TEST_F(LabelTest, AnAbsurdFontSizeHarmsNobody) {
  label.setOverflow(Overflow::resizeFreely);
  label.setText("Feed");
  for (const float size : {1e30f, std::numeric_limits<float>::infinity(), -5.0f}) {
    label.setFontSize(size);
    Quads quads;
    label.fill(quads);
    EXPECT_GE(label.width(), 0);
  }
}

TEST_F(LabelTest, StandsAtItsPivot) {
  label.setSize({200, 100});
  label.setText("Hi");
  for (const Vec2 pivot : {Vec2(0, 0), Vec2(0.5f, 0.5f), Vec2(1, 1)}) {
    label.setPivot(pivot);
    const float left = label.textBox().x + label.layout().carets.front().x;
    EXPECT_NEAR(left, -label.printedSize().x * pivot.x, 0.01);
    EXPECT_NEAR(label.textBox().y, -label.printedSize().y * pivot.y, 0.01);
  }
}

TEST_F(LabelTest, ColoursItsLetters) {
  label.setSize({200, 100});
  label.setText("a[FF0000]b[00FF0080]c");
  label.setColor({-0.5f, 0.25f, 1.5f, 0.5f});
  const auto letters = drawn();
  ASSERT_EQ(letters.size(), 3u);
  EXPECT_EQ(letters[0][0].color, (Color{-0.5f, 0.25f, 1.5f, 0.5f})) << "nothing is clamped";
  EXPECT_EQ(letters[1][0].color, (Color{1, 0, 0, 0.5f})) << "a colour fades with its label";
  EXPECT_FLOAT_EQ(letters[2][0].color.a, 0.5f * 128 / 255);

  TextLook look;
  look.gradient = true;
  look.gradientTop = {1, 1, 0, 1};
  look.gradientBottom = {1, 0, 0, 1};
  label.setLook(look);
  label.setColor({});
  label.setText("H");
  const Quads::Quad letter = drawn().front();
  EXPECT_LT(letter[0].color.g, 0.1f);
  EXPECT_GT(letter[2].color.g, 0.9f);
}

TEST_F(LabelTest, DrawsEffectsBelowAllLettersInTheSameRun) {
  label.setSize({200, 100});
  label.setText("ab");
  const auto plain = drawn();
  TextLook look;
  look.effect = TextLook::Effect::outline;
  look.effectColor = {0, 0, 1, 1};
  look.effectDistance = {3, 3};
  label.setLook(look);
  const auto outlined = drawn();
  ASSERT_EQ(outlined.size(), 2u * 9);
  for (std::size_t i = 0; i < 16; ++i) {
    EXPECT_EQ(outlined[i][0].color, look.effectColor);
    EXPECT_NEAR(glm::distance(outlined[i][0].position, plain[i % 2][0].position), 3, 0.001);
  }
  EXPECT_EQ(outlined[16][0].position, plain[0][0].position);
}

TEST_F(LabelTest, LettersLieOnPixelsOnceTheLabelRests) {
  Camera& camera = engine.scene().create("camera").add<Camera>();
  camera.orthographic = true;
  camera.orthographicSize = static_cast<float>(engine.options().size.y) / 3;  // 1.5 pixels for a unit
  label.setSize({200, 100});
  label.setText("Monster");
  const auto offPixels = [&] {
    float most = 0;
    for (const auto& letter : drawn()) {
      for (const auto& corner : letter) {
        const Vec2 pixel(camera.worldToScreen(object.transform().pointToWorld(Vec3(corner.position, 0))));
        const Vec2 off = glm::abs(pixel - glm::round(pixel));
        most = std::max({most, off.x, off.y});
      }
    }
    return most;
  };
  const auto drawFrameAt = [&](float x) {
    object.transform().setPosition({x, 7.3f, -5});
    label.OnBeforeDraw(camera);
  };
  drawFrameAt(0.21f);
  EXPECT_LT(offPixels(), 0.01f);
  const Vec2 before = drawn()[0][0].position;
  drawFrameAt(0.53f);
  EXPECT_EQ(drawn()[0][0].position, before) << "it moves as a whole";
  drawFrameAt(0.53f);
  EXPECT_LT(offPixels(), 0.01f);
}

// --- typewriter

TEST_F(LabelTest, TypewriterRevealsCharactersAndNeverMarkup) {
  label.setSize({200, 100});
  label.setText("[FF0000]ab[-]cd");
  Typewriter& typewriter = object.add<Typewriter>();
  typewriter.charactersPerSecond = 10;
  int finished = 0;
  typewriter.finished.subscribe(&typewriter, [&] { ++finished; });

  EXPECT_EQ(drawn(0).size(), 0u);
  std::vector<std::size_t> shown;
  for (int i = 0; i < 4; ++i) {
    engine.frame(0.101);
    shown.push_back(drawn().size());
  }
  EXPECT_EQ(shown, (std::vector<std::size_t>{1, 2, 3, 4}));
  EXPECT_FALSE(typewriter.isTyping());
  EXPECT_EQ(finished, 1);

  typewriter.restart();
  EXPECT_TRUE(typewriter.isTyping());
  engine.frame(0.101);
  EXPECT_EQ(drawn().size(), 1u);
  typewriter.finishNow();
  typewriter.finishNow();
  EXPECT_EQ(drawn().size(), 4u);
  EXPECT_EQ(finished, 2);
}

// --- text input

class TextInputTest : public LabelTest {
 public:
  TextInput& input = engine.scene().create("input").add<TextInput>();
  int changes = 0, submissions = 0;

  TextInputTest() {
    input.setLabel(label);
    input.setDefaultText("Name");
    input.changed.subscribe(&input, [this](const std::string&) { ++changes; });
    input.submitted.subscribe(&input, [this](const std::string&) { ++submissions; });
  }
  void type(const std::string& text) {
    engine.input().happen({.kind = InputEvent::Kind::text, .text = text});
    engine.frame(0.01);
  }
  void press(Key key) {
    engine.input().happen({.kind = InputEvent::Kind::key, .key = key});
    engine.frame(0.01);
  }
};

TEST_F(TextInputTest, TakesTextAndKeysWhileItHasTheFocus) {
  type("ignored");
  EXPECT_EQ(label.text(), "Name");
  input.focus();
  EXPECT_EQ(label.text(), "");
  type("Bé");
  type("[s]\n");
  EXPECT_EQ(input.value(), "Bé[s]");
  EXPECT_EQ(label.layout().characterCount(), 5) << "players may write brackets";
  press(Key::home);
  press(Key::right);
  press(Key::remove);
  type("o");
  press(Key::backspace);
  type("u");
  EXPECT_EQ(input.value(), "Bu[s]");
  EXPECT_EQ(changes, 6);
  press(Key::enter);
  EXPECT_EQ(submissions, 1);
  EXPECT_FALSE(input.hasFocus());
  type("ignored");
  EXPECT_EQ(label.text(), "Bu[s]");
}

TEST_F(TextInputTest, CountsItsLimitInUtf16UnitsAndCutsNoCharacter) {
  input.setCharacterLimit(5);
  input.setValue("abc\U0001F600\U0001F600");
  EXPECT_EQ(input.value(), "abc\U0001F600");
  input.focus();
  type("d");
  EXPECT_EQ(input.value(), "abc\U0001F600");
  press(Key::backspace);
  type("d\U0001F600");
  EXPECT_EQ(input.value(), "abcd");
}

// As fields for numbers do it.
TEST_F(TextInputTest, MayBeCorrectedWhileItIsWritten) {
  input.setValue("150");
  input.changed.subscribe(
      &input, [this](const std::string& text) { input.setValue(std::to_string(std::atoi(text.c_str()))); });
  input.focus();
  press(Key::home);
  type("x");
  type("3");
  EXPECT_EQ(input.value(), "3");
  press(Key::backspace);
  type("1");
  EXPECT_EQ(input.value(), "1");
}

TEST_F(TextInputTest, OnlyOneHasTheFocus) {
  TextInput& other = engine.scene().create("other").add<TextInput>();
  input.focus();
  other.focus();
  EXPECT_FALSE(input.hasFocus());
  other.object().setActive(false);
  EXPECT_FALSE(other.hasFocus());
}

}  // namespace
}  // namespace quav
