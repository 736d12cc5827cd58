#include "engine/input/input.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/scene/scene.h"
#include "engine/ui/pointer.h"

namespace quav {
namespace {

using Kind = InputEvent::Kind;

constexpr long long nobody = -1;  // among the window's fingers

std::optional<Key> keyFrom(SDL_Keycode code) {
  switch (code) {
    case SDLK_AC_BACK:
    case SDLK_ESCAPE:
      return Key::back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::enter;
    case SDLK_TAB:
      return Key::tab;
    case SDLK_BACKSPACE:
      return Key::backspace;
    case SDLK_DELETE:
      return Key::remove;
    case SDLK_LEFT:
      return Key::left;
    case SDLK_RIGHT:
      return Key::right;
    case SDLK_UP:
      return Key::up;
    case SDLK_DOWN:
      return Key::down;
    case SDLK_HOME:
      return Key::home;
    case SDLK_END:
      return Key::end;
    case SDLK_F1:
      return Key::f1;
    default:
      return {};
  }
}

bool wantsFullScreen(const SDL_Keysym& key) {
  return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT);
}

std::optional<int> buttonFrom(int button) {
  switch (button) {
    case SDL_BUTTON_LEFT:
      return 0;
    case SDL_BUTTON_RIGHT:
      return 1;
    case SDL_BUTTON_MIDDLE:
      return 2;
    default:
      return {};
  }
}

}  // namespace

Input::Input(Engine& engine) : engine_(engine) { measureScreen(); }

const Touch* Input::touch(int finger) const {
  const auto found = std::ranges::find(touches_, finger, &Touch::finger);
  return found == touches_.end() ? nullptr : &*found;
}

bool Input::isCancelled(int finger) const {
  const Touch* touch = this->touch(finger);
  return touch && touch->phase == TouchPhase::cancelled;
}

bool Input::wentDown(Key key) const {
  return std::ranges::any_of(
      typed_, [&](const InputEvent& event) { return event.kind == Kind::key && event.key == key; });
}

void Input::letGo() {
  for (int button = 0; button < static_cast<int>(buttons_.size()); ++button) {
    happen({.kind = Kind::cancel, .button = button});
  }
  for (const Touch& touch : touches_) {
    if (!touch.isMouse) happen({.kind = Kind::cancel, .finger = touch.finger});
  }
}

void Input::cancel(int finger) {
  const auto touch = std::ranges::find(touches_, finger, &Touch::finger);
  if (touch != touches_.end()) touch->phase = TouchPhase::cancelled;
}

void Input::play(InputScript script) {
  script_.assign(script.steps.begin(), script.steps.end());
  scriptStart_ = engine_.time();
}

// --- a frame

void Input::sample() {
  std::erase_if(touches_, [](const Touch& touch) { return !touch.isDown(); });
  for (Touch& touch : touches_) {
    touch.start = touch.phase == TouchPhase::began ? std::optional(touch.position) : std::nullopt;
    touch.phase = TouchPhase::stationary;
  }
  for (Button& button : buttons_) button.wentDown = button.wentUp = false;
  typed_.clear();
  wheel_ = 0;

  if (engine_.options().display == EngineOptions::Display::window) pollWindow();
  takeFromScript();
  while (!coming_.empty() && apply(coming_.front())) coming_.pop_front();
}

void Input::takeFromScript() {
  // Frame times are sums, so a step that is due now may seem a hair too early.
  const double now = engine_.time() - scriptStart_ + 1e-6;
  for (; !script_.empty() && script_.front().time <= now; script_.pop_front()) {
    coming_.push_back(std::move(script_.front().event));
  }
}

bool Input::apply(const InputEvent& event) {
  switch (event.kind) {
    case Kind::wheel:
      wheel_ += event.wheel;
      return true;
    case Kind::key:
    case Kind::text:
      typed_.push_back(event);
      return true;
    default:
      break;
  }
  if (event.finger) return applyTouch(event);
  if (!applyButton(event)) return false;
  if (event.position) mouse_ = *event.position;
  return true;
}

bool Input::applyButton(const InputEvent& event) {
  const bool press = event.kind == Kind::press;
  if (press || event.kind == Kind::release || event.kind == Kind::cancel) {
    Button& button = buttons_.at(event.button);
    if (press ? button.wentUp : button.wentDown) return false;
    if (event.button == 0 && !applyTouch(event)) return false;
    if (button.isDown == press) return true;
    button.isDown = press;
    (press ? button.wentDown : button.wentUp) = true;
    return true;
  }
  return applyTouch(event);
}

bool Input::applyTouch(const InputEvent& event) {
  const bool isMouse = !event.finger;
  const int finger = event.finger.value_or(0);
  const auto touch = std::ranges::find(touches_, finger, &Touch::finger);
  if (event.kind == Kind::press) {
    if (touch == touches_.end()) {
      touches_.push_back({finger, TouchPhase::began, event.position.value_or(mouse_), isMouse});
      return true;
    }
    // X11 may tell of a touch as of the mouse's button first; then the finger alone moves.
    touch->isMouse &= isMouse;
    return touch->isDown();  // a finger that is down already cannot come down, nor the mouse in its place
  }

  if (touch == touches_.end() || touch->isMouse != isMouse || !touch->isDown()) return true;
  if (touch->phase == TouchPhase::began) return false;
  const Vec2 position = event.position.value_or(touch->position);
  const bool isSwipe = touch->start && glm::distance(position, *touch->start) > Pointer::dragThreshold;
  const bool waits = event.kind == Kind::release && isSwipe;
  if (event.kind == Kind::cancel)
    touch->phase = TouchPhase::cancelled;
  else if (event.kind == Kind::release && !waits)
    touch->phase = TouchPhase::ended;
  else if (position != touch->position)
    touch->phase = TouchPhase::moved;
  touch->position = position;
  return !waits;
}

// --- the window

void Input::setTextWanted(bool wanted) {
  if (engine_.options().display != EngineOptions::Display::window) return;
  wanted ? SDL_StartTextInput() : SDL_StopTextInput();
}

bool Input::isKeyboardShown() const {
  if (engine_.options().display != EngineOptions::Display::window) return false;
  SDL_Window* window = SDL_GetKeyboardFocus();
  return window && SDL_IsScreenKeyboardShown(window);
}

void Input::copyText(const std::string& text) {
  if (engine_.options().display == EngineOptions::Display::window) SDL_SetClipboardText(text.c_str());
}

void Input::measureScreen() {
  Graphics& graphics = engine_.graphics();
  float density = 0;
  if (SDL_Window* window = graphics.window()) {
    IVec2 size{0};
    SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    graphics.resize(size);
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &density, nullptr, nullptr) != 0) density = 0;
  }
  const IVec2 size = graphics.size();
  screen_ = {size, density, {0, 0, static_cast<float>(size.x), static_cast<float>(size.y)}};
}

void Input::resizeScreen(IVec2 size) {
  if (SDL_Window* window = engine_.graphics().window()) {
    SDL_SetWindowSize(window, size.x, size.y);
  } else {
    engine_.graphics().resize(size);
  }
  measureScreen();
}

void Input::pollWindow() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) takeFromWindow(event);
}

// Ours are numbered from 0 up, and a number is used again once its finger has left.
void Input::takeFinger(Kind kind, const SDL_Event& event) {
  const Vec2 position{event.tfinger.x * screen_.size.x, (1 - event.tfinger.y) * screen_.size.y};
  auto place = std::ranges::find(windowFingers_, event.tfinger.fingerId, &WindowFinger::id);
  if (place == windowFingers_.end()) {
    if (kind != Kind::press) return;
    cancelThumb();
    place = std::ranges::find(windowFingers_, nobody, &WindowFinger::id);
    if (place == windowFingers_.end()) place = windowFingers_.insert(place, WindowFinger());
    *place = {event.tfinger.fingerId, position, engine_.time()};
  }
  happen({.kind = kind, .position = position, .finger = static_cast<int>(place - windowFingers_.begin())});
  if (kind == Kind::release) place->id = nobody;
}

// Whoever holds a tablet has a thumb on the glass, at its side, and plays with the other hand.
void Input::cancelThumb() {
  constexpr double resting = 2;  // seconds
  const auto isAtSide = [&](Vec2 point) { return std::abs(point.x / screen_.size.x - 0.5f) > 0.4f; };
  for (int i = 0; i < std::ssize(windowFingers_); ++i) {
    WindowFinger& finger = windowFingers_[i];
    const Touch* touch = this->touch(i);
    const bool isThumb = touch && isAtSide(finger.start) && isAtSide(touch->position);
    if (!isThumb || engine_.time() - finger.downAt < resting) continue;
    finger.id = nobody;
    happen({.kind = Kind::cancel, .finger = i});
  }
}

void Input::takeFromWindow(const SDL_Event& event) {
  // The window counts from the upper left corner, in units that may be larger than pixels.
  const auto pixels = [&](std::uint32_t windowId, auto x, auto y) {
    IVec2 units = screen_.size;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &units.x, &units.y);
    const Vec2 scale = Vec2(screen_.size) / glm::max(Vec2(units), Vec2(1));
    return Vec2((static_cast<float>(x) + 0.5f) * scale.x,
                screen_.size.y - (static_cast<float>(y) + 0.5f) * scale.y);
  };
  const auto mouse = [&](Kind kind, std::uint32_t window, int x, int y, int button) {
    happen({.kind = kind, .position = pixels(window, x, y), .button = button});
  };

  switch (event.type) {
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) break;
      mouse(Kind::move, event.motion.windowID, event.motion.x, event.motion.y, 0);
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.which == SDL_TOUCH_MOUSEID) break;
      if (const auto button = buttonFrom(event.button.button)) {
        mouse(event.type == SDL_MOUSEBUTTONDOWN ? Kind::press : Kind::release, event.button.windowID,
              event.button.x, event.button.y, *button);
      }
      break;
    case SDL_MOUSEWHEEL:
      happen({.kind = Kind::wheel, .wheel = event.wheel.preciseY});
      break;

    case SDL_FINGERDOWN:
      takeFinger(Kind::press, event);
      break;
    case SDL_FINGERMOTION:
      takeFinger(Kind::move, event);
      break;
    case SDL_FINGERUP:
      takeFinger(Kind::release, event);
      break;

    case SDL_KEYDOWN:
      if (wantsFullScreen(event.key.keysym)) {
        if (!event.key.repeat) engine_.graphics().toggleFullScreen();
      } else if (const auto key = keyFrom(event.key.keysym.sym)) {
        if ((*key == Key::back || *key == Key::f1) && event.key.repeat) break;
        happen({.kind = Kind::key, .key = *key});
      } else if (event.key.keysym.sym == SDLK_v && (event.key.keysym.mod & KMOD_CTRL)) {
        const std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), SDL_free);
        std::string text = copied ? copied.get() : "";
        std::erase_if(text, [](unsigned char c) { return c < ' '; });  // a line, as if it were typed
        if (!text.empty()) happen({.kind = Kind::text, .text = text});
      }
      break;
    case SDL_TEXTINPUT:
      happen({.kind = Kind::text, .text = event.text.text});
      break;

    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) measureScreen();
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) engine_.scene().tellFocused(true);
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        letGo();
        engine_.scene().tellFocused(false);
      }
      if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) engine_.scene().tellPaused(true);
      if (event.window.event == SDL_WINDOWEVENT_RESTORED) engine_.scene().tellPaused(false);
      break;
    case SDL_QUIT:
      engine_.quit();
      break;
    default:
      break;
  }
}

}  // namespace quav
