#include "engine/graphics/renderers/screen_transition.h"

#include <algorithm>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/scene/scene.h"

namespace quav {

ScreenTransition& ScreenTransition::start(Scene& scene, std::string_view shader, Script script,
                                          std::function<void()> ended) {
  Graphics& graphics = scene.engine().graphics();
  const auto covered = std::make_shared<Texture>(
      graphics.expectsPictures() ? graphics.screenshot() : Picture{{1, 1}, {{0, 0, 0, 255}}});
  SceneObject& object = scene.create("Screen Transition");
  object.setKept(true);
  object.setLayer(layerNamed("Transition"));

  Camera& camera = object.add<Camera>();
  camera.depth = 1000;
  camera.cullingMask = LayerMask::of({"Transition"});
  camera.clear = Camera::Clear::depth;
  camera.orthographic = true;

  auto& transition = object.add<ScreenTransition>();
  transition.camera_ = camera;
  transition.script_ = std::move(script);
  transition.ended_ = std::move(ended);
  transition.material_ = std::make_shared<Material>(shader);
  transition.material_->set("_MainTex", covered);
  transition.material_->set("_Aspect", camera.actualAspect());
  transition.startRoutine(transition.run());
  return transition;
}

Routine<> ScreenTransition::run() {
  try {
    co_await script_(*this);
  } catch (...) {
    Log::currentException("a screen transition failed");  // but the cover must go
  }
  complete_ = true;
  object().destroy();
}

void ScreenTransition::clearPicture() {
  material_->set("_MainTex", std::make_shared<Texture>(Picture{{1, 1}, {{0, 0, 0, 0}}}));
}

Routine<> ScreenTransition::progress(double duration, Direction direction) {
  const double start = engine().time();
  for (double part = 0; part < 1;) {
    part = duration > 0 ? std::min((engine().time() - start) / duration, 1.0) : 1;
    material_->set("_Progress", static_cast<float>(direction == Direction::forward ? part : 1 - part));
    co_await nextFrame();
  }
}

void ScreenTransition::OnDraw(RenderQueue& queue) {
  if (&queue.camera() != camera_.get()) return;
  const auto corner = [&](float x, float y) {
    return Vertex{camera_->viewportToWorld({x, y, 1}), {x, y}, {255, 255, 255, 255}};
  };
  const auto quad = queue.addQuads(1, {.material = material_.get()}, {});
  quad[0] = corner(0, 0);
  quad[1] = corner(1, 0);
  quad[2] = corner(1, 1);
  quad[3] = corner(0, 1);
}

void ScreenTransition::OnDestroyed() {
  if (!complete_) return;
  engine().graphics().transitionComplete();
  if (ended_) ended_();
}

}  // namespace quav
