#include "engine/input/input.h"

#include <SDL.h>
#include <fmt/format.h>

#include <cmath>

#include "engine/engine.h"
#include "engine/hidden_window.h"

namespace quav {
namespace {

using Kind = InputEvent::Kind;

// What the input shows, frame by frame: "0:began 10,20" for each finger, frames apart by "|".
std::string record(std::string_view script, double fps, double seconds, std::string (*show)(const Input&)) {
  Engine engine;
  engine.input().play(InputScript::parse(script, "test"));
  std::string all;
  for (int frame = 0; frame < std::lround(seconds * fps); ++frame) {
    engine.frame(1 / fps);
    const std::string now = show(engine.input());
    if (!now.empty()) all += (all.empty() ? "" : " | ") + now;
  }
  return all;
}

std::string touches(const Input& input) {
  constexpr const char* phases[] = {"began", "moved", "", "ended", "cancelled"};
  std::string text;
  for (const Touch& touch : input.touches()) {
    if (touch.phase == TouchPhase::stationary) continue;
    text += fmt::format("{}{}:{} {},{}", text.empty() ? "" : "  ", touch.finger,
                        phases[static_cast<int>(touch.phase)], std::lround(touch.position.x),
                        std::lround(touch.position.y));
  }
  return text;
}

TEST(Input, AQuickTapIsSeenAtEveryFrameRate) {
  for (const double fps : {10.0, 30.0, 60.0, 144.0}) {
    EXPECT_EQ(record("at 0.5 click 10 20\nat 0.5 click 30 40", fps, 2, touches),
              "0:began 10,20 | 0:ended 10,20 | 0:began 30,40 | 0:ended 30,40")
        << fps;
  }
}

TEST(Input, ADragArrivesAtItsEndAtEveryFrameRate) {
  EXPECT_EQ(record("at 0 drag 0 0 100 50 for 0.4", 10, 1, touches),
            "0:began 0,0 | 0:moved 50,25 | 0:moved 75,38 | 0:ended 100,50");
  const std::string fast = record("at 0 drag 0 0 100 50 for 0.4", 200, 1, touches);
  EXPECT_TRUE(fast.starts_with("0:began 0,0 | 0:moved")) << fast;
  EXPECT_TRUE(fast.ends_with("| 0:ended 100,50")) << fast;
}

TEST(Input, AQuickSwipeIsSeenToMoveAtEveryFrameRate) {
  for (const double fps : {10.0, 20.0, 30.0, 60.0}) {
    for (const double start : {0.5, 0.52, 0.54, 0.56, 0.58}) {
      const std::string seen = record(fmt::format("at {} drag 0 0 100 50 for 0.05", start), fps, 1, touches);
      EXPECT_TRUE(seen.starts_with("0:began 0,0 | 0:moved") && seen.ends_with("| 0:ended 100,50")) << seen;
    }
  }
}

TEST(Input, FingersAreToldApartAndKeepTheirOrder) {
  EXPECT_EQ(record(R"(
at 0.1 finger 1 press 5 5
at 0.2 finger 0 press 9 9
at 0.3 finger 1 move 6 5
at 0.3 finger 0 cancel
at 0.4 finger 1 release
at 0.5 finger 1 release
)",
                   10, 1, touches),
            "1:began 5,5 | 0:began 9,9 | 1:moved 6,5  0:cancelled 9,9 | 1:ended 6,5");
}

TEST(Input, TheMouseIsFingerNoughtWithItsLeftButtonOnly) {
  const auto show = [](const Input& input) {
    std::string text;
    for (int button = 0; button < 3; ++button) {
      if (input.buttonWentDown(button)) text += fmt::format("down{}", button);
      if (input.buttonWentUp(button)) text += fmt::format("up{}", button);
    }
    const Touch* touch = input.touch(0);
    return text + (text.empty() ? "" : touch ? " touch" : " none");
  };
  EXPECT_EQ(record("at 0.1 press 1 1\nat 0.3 release\nat 0.5 button 2 press 1 1\nat 0.7 button 2 release", 10,
                   1, show),
            "down0 touch | up0 touch | down2 none | up2 none");
}

TEST(Input, AFingerMovesThoughItCameAsTheMouse) {
  EXPECT_EQ(record(R"(
at 0.1 press 5 5
at 0.1 finger 0 press 5 5
at 0.3 finger 0 move 9 5
at 0.5 release
at 0.5 finger 0 release
)",
                   10, 1, touches),
            "0:began 5,5 | 0:moved 9,5 | 0:ended 9,5");
}

TEST(Input, NothingStaysDownOnceAnotherWindowHasTheFocus) {
  Engine engine;
  engine.input().play(
      InputScript::parse("at 0 press 1 1\nat 0 button 2 press 1 1\nat 0 finger 1 press 5 5", ""));
  engine.frame(0.1);
  EXPECT_EQ(touches(engine.input()), "0:began 1,1  1:began 5,5");
  engine.input().letGo();
  engine.frame(0.1);
  EXPECT_EQ(touches(engine.input()), "0:cancelled 1,1  1:cancelled 5,5");
  EXPECT_FALSE(engine.input().buttonIsDown(0) || engine.input().buttonIsDown(2));
}

TEST(Input, AThumbThatHoldsTheTabletIsNoFinger) {
  for (const bool isAtSide : {true, false}) {
    Engine engine = hiddenWindow({1000, 500});
    const auto press = [&](int finger, float x) {
      SDL_Event event{};
      event.type = SDL_FINGERDOWN;
      event.tfinger.fingerId = finger;
      event.tfinger.x = x;
      SDL_PushEvent(&event);
      for (int i = 0; i < 25; ++i) engine.frame(0.1);
    };
    press(7, isAtSide ? 0.05f : 0.3f);
    press(8, 0.5f);
    EXPECT_EQ(engine.input().touches().size(), isAtSide ? 1u : 2u);
    EXPECT_EQ(engine.input().touch(0)->position.x, isAtSide ? 500 : 300);
  }
}

TEST(Input, KeysTextAndWheelLastOneFrame) {
  const auto show = [](const Input& input) {
    std::string text;
    for (const InputEvent& event : input.typed()) text += event.kind == Kind::text ? event.text : "<";
    if (input.wentDown(Key::back)) text += "back";
    if (input.wheel() != 0) text += fmt::format("wheel{}", input.wheel());
    return text;
  };
  EXPECT_EQ(record("at 0.2 text a b\nat 0.2 key backspace\nat 0.2 text c\nat 0.4 key back\nat 0.6 wheel "
                   "-1\nat 0.6 wheel -1.5",
                   10, 1, show),
            "a b<c | <back | wheel-2.5");
}

TEST(InputScript, SaysWhereItDoesNotRead) {
  const struct {
    const char *text, *message;
  } cases[] = {
      {"# fine\n\nat 1 press 2", "play.txt:3: the line ends too early"},
      {"at 1 press 2 x", "play.txt:1: y is expected, not \"x\""},
      {"at 1 press 2 3 4", "play.txt:1: \"4\" is too much"},
      {"at -1 release", "play.txt:1: the time is before the start"},
      {"at nan release", "play.txt:1: a time is expected, not \"nan\""},
      {"release", "play.txt:1: \"at\" is expected, not \"release\""},
      {"at 1 jump", "play.txt:1: there is no action \"jump\""},
      {"at 1 key F13", "play.txt:1: there is no key \"F13\""},
      {"at 1 finger 1.5 release", "play.txt:1: a finger is a number from 0 to 9"},
      {"at 1 drag 1 2 3 4", "play.txt:1: \"for\" is expected, not \"\""},
      {"at 1 drag 1 2 3 4 for 1e5", "play.txt:1: this can last 0 to 600 seconds"},
  };
  for (const auto& [text, message] : cases) {
    try {
      InputScript::parse(text, "play.txt");
      ADD_FAILURE() << text;
    } catch (const FormatError& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}

}  // namespace
}  // namespace quav
