#pragma once

#include <array>
#include <deque>
#include <optional>
#include <vector>

#include "engine/input/input_event.h"
#include "engine/input/input_script.h"

union SDL_Event;

namespace quav {

class Engine;

enum class TouchPhase { began, moved, stationary, ended, cancelled };

// One finger in one frame. The left mouse button makes the mouse finger 0.
struct Touch {
  int finger = 0;
  TouchPhase phase = TouchPhase::began;
  Vec2 position{0};  // pixels from the lower left corner
  bool isMouse = false;
  std::optional<Vec2> start{};  // where it came down, if that was in the frame before

  bool isDown() const { return phase != TouchPhase::ended && phase != TouchPhase::cancelled; }
};

struct Screen {
  IVec2 size{0};
  float density = 0;  // dots per inch; below 1 when nobody knows
  Rect safeArea;      // pixels that no notch or rounded corner hides
};

// What the player does with fingers, mouse and keys. All of it stays the same for a whole frame. Each finger
// and button changes sides at most once a frame, so that a quick tap is never lost: what follows waits its
// turn. So does the end of a swipe until a frame has seen it move.
class Input {
 public:
  explicit Input(Engine& engine);

  // In the order in which the fingers came down.
  const std::vector<Touch>& touches() const { return touches_; }
  const Touch* touch(int finger) const;
  bool isCancelled(int finger) const;  // taken away in this frame, as when another window gets the focus

  // Buttons are 0 left, 1 right, 2 middle.
  Vec2 mousePosition() const { return mouse_; }
  bool buttonWentDown(int button) const { return buttons_.at(button).wentDown; }
  bool buttonWentUp(int button) const { return buttons_.at(button).wentUp; }
  bool buttonIsDown(int button) const { return buttons_.at(button).isDown; }
  float wheel() const { return wheel_; }  // in notches, positive away from the player

  bool wentDown(Key key) const;
  // Keys and texts of this frame in the order in which they came, for text fields.
  const std::vector<InputEvent>& typed() const { return typed_; }
  // A text field asks for text while it has the focus; a phone then shows its keyboard.
  void setTextWanted(bool wanted);
  bool isKeyboardShown() const;
  void copyText(const std::string& text);  // for other programs to paste

  const Screen& screen() const { return screen_; }
  void setScreen(const Screen& screen) { screen_ = screen; }
  void resizeScreen(IVec2 size);  // in a window as far as that has room

  // What happens counts from the next frame on, whoever tells of it: the window, a script or a test.
  void happen(InputEvent event) { coming_.push_back(std::move(event)); }
  void letGo();  // cancels what is down; nobody tells of its end while another window has the focus
  void cancel(int finger);  // nobody hears of it until it comes down again
  // Plays the script from now on.
  void play(InputScript script);

  void sample();

 private:
  struct Button {
    bool isDown = false, wentDown = false, wentUp = false;
  };

  void measureScreen();
  void pollWindow();
  void takeFromWindow(const SDL_Event& event);
  void takeFinger(InputEvent::Kind kind, const SDL_Event& event);
  void cancelThumb();
  void takeFromScript();
  // Each gives false when the event has to wait for the next frame.
  bool apply(const InputEvent& event);
  bool applyButton(const InputEvent& event);
  bool applyTouch(const InputEvent& event);

  Engine& engine_;
  std::vector<Touch> touches_;
  std::vector<InputEvent> typed_;
  Vec2 mouse_{-1};  // outside until it comes
  std::array<Button, 3> buttons_;
  float wheel_ = 0;
  Screen screen_;

  std::deque<InputEvent> coming_;
  std::deque<InputScript::Step> script_;
  double scriptStart_ = 0;
  struct WindowFinger {
    long long id;  // the window's name for it
    Vec2 start;
    double downAt;
  };
  std::vector<WindowFinger> windowFingers_;  // at the places of our numbers
};

}  // namespace quav
