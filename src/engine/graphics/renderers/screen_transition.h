#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/graphics/shaders/material.h"
#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class Camera;

// Covers the screen with the last frame while the world behind it changes. The script tells what happens
// while it does:
//
//   ScreenTransition::start(scene, "FadeTransition", [](ScreenTransition& transition) -> Routine<> {
//     co_await transition.progress(0.5);
//     ...                                     // the screen is covered: change the world
//     transition.clearPicture();
//     co_await transition.progress(0.5, ScreenTransition::Direction::back);
//   });
//
// Afterwards the cover goes, and `Graphics::transitionComplete` is raised. It outlives the loading of scenes.
class ScreenTransition final : public Component {
 public:
  enum class Direction { forward, back };
  using Script = std::function<Routine<>(ScreenTransition&)>;

  // `ended` is called once the cover is gone, also when the script has failed.
  static ScreenTransition& start(Scene& scene, std::string_view shader, Script script,
                                 std::function<void()> ended = {});

  Material& material() { return *material_; }
  Camera& camera() { return *camera_; }  // draws the cover, after all others
  void clearPicture();                   // makes the captured frame transparent
  // Moves the material's "_Progress" from 0 to 1, or back.
  Routine<> progress(double duration, Direction direction = Direction::forward);

  void OnDraw(RenderQueue& queue) override;
  void OnDestroyed() override;

 private:
  Routine<> run();

  Script script_;
  std::function<void()> ended_;
  std::shared_ptr<Material> material_;
  Ref<Camera> camera_;
  bool complete_ = false;
};

}  // namespace quav
