#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/graphics/gl_object.h"
#include "engine/graphics/picture.h"
#include "engine/graphics/renderers/render_queue.h"

struct SDL_Window;

namespace quav {

class Camera;
class Display;
class Engine;
class RenderTarget;
class Shader;

// Draws the scene, as every camera sees it, into a window or off screen. Without a display it draws nothing,
// and nobody else needs to care.
class Graphics {
 public:
  explicit Graphics(Engine& engine);
  Graphics(const Graphics&) = delete;
  ~Graphics();

  bool hasDisplay() const { return display_ != nullptr; }
  SDL_Window* window() const;  // none off screen
  bool isMinimised() const;
  void comeForward();  // the window, before others
  void toggleFullScreen();
  bool hasCard() const;  // else the processor fills every pixel

  // The size of the screen in pixels.
  IVec2 size() const { return size_; }
  void resize(IVec2 size);

  // Every enabled camera, from the lowest depth to the highest.
  std::vector<Camera*> cameras() const;

  void draw();
  // What is seen now. Clear without a display.
  Picture screenshot();
  Event<> transitionComplete;  // a ScreenTransition has ended, and no longer covers the screen

  // Off screen each picture costs many frames. Without this, transitions begin with a black screen instead
  // of what was seen before them.
  void expectPictures(bool expected) { expectsPictures_ = expected; }
  bool expectsPictures() const { return expectsPictures_ || window(); }

  // Of the last frame, by all cameras.
  int drawCalls() const { return drawCalls_; }

  // For as long as anybody keeps what this gives, frames follow one another at once, and the window shows
  // only so many a second: whatever loads in steps of a frame does not wait for the screen.
  [[nodiscard]] std::shared_ptr<const void> hurry(int shownFrames);
  bool isHurried() const { return shownFrames().has_value(); }

  // What one camera sees, at once; see Camera::drawInto.
  void draw(Camera& camera, RenderTarget& target, const Shader* replacement = nullptr,
            std::string_view tag = {});

 private:
  friend class Camera;
  // What a camera draws in this frame.
  struct View {
    Camera* camera = nullptr;
    RenderQueue queue;
    int coversBefore = -1;  // in earlier views; -1 when covers hide nothing here
  };
  void drawCameras(RenderTarget* screen);
  void collect(View& view, Camera& camera);
  void hideCovered(std::span<View> views, const RenderTarget& screen);
  std::optional<int> shownFrames() const;  // the fewest that are asked for
  void draw(const View& view, RenderTarget& target, const Shader* replacement = nullptr,
            std::string_view tag = {});
  void submit(const RenderQueue& queue, const Mat4& viewProjection, int covers = -1,
              const Shader* replacement = nullptr, std::string_view tag = {});
  void applyEffect(const View& view, const Mat4& viewProjection, const RenderTarget& target);

  Engine& engine_;
  IVec2 size_;
  std::unique_ptr<Display> display_;
  GlObject vertexArray_{GlObject::Kind::vertexArray};
  GlObject vertexBuffer_{GlObject::Kind::buffer}, indexBuffer_{GlObject::Kind::buffer};
  std::vector<Camera*> cameras_;
  std::vector<View> views_;  // of the last frame: their queues serve again
  bool expectsPictures_ = true;
  int drawCalls_ = 0;
  std::vector<std::weak_ptr<const int>> hurries_;
  std::chrono::steady_clock::time_point shown_;  // the last frame in the window
};

}  // namespace quav
