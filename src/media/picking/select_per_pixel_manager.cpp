#include "media/picking/select_per_pixel_manager.h"

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/render_target.h"
#include "engine/graphics/shaders/shader.h"
#include "engine/scene/scene.h"
#include "foundation/singletons/per_engine.h"
#include "media/picking/pick_id_generator.h"

namespace quav {
namespace {

constexpr IVec2 screenSize(256), blockSize(16);  // as if the screen had so many pixels

struct Shared {
  Ref<SelectPerPixelManager> instance;
  std::unique_ptr<RenderTarget> pixel;  // used again by every pick
};
Shared& shared() {
  static auto& shared = *new PerEngine<Shared>;
  return *shared;
}

}  // namespace

void SelectPerPixelManager::describe(TypeBuilder<SelectPerPixelManager>& type) {
  type.base<Component>();
  type.fields<&SelectPerPixelManager::ReplacementShaderPlusAlpha, &SelectPerPixelManager::flipOnY>();
}

void SelectPerPixelManager::Initialize() { shared() = {}; }

SelectPerPixelManager* SelectPerPixelManager::Instance() {
  if (!Engine::exists()) return nullptr;
  if (!Exists()) shared().instance = Engine::current().scene().first<SelectPerPixelManager>();
  return shared().instance.get();
}

bool SelectPerPixelManager::Exists() { return Engine::exists() && shared().instance.alive(); }

void SelectPerPixelManager::OnCreated() { object().getOrAdd<Camera>().setEnabled(false); }

SceneObject* SelectPerPixelManager::SelectObject(Camera* source, float x, float y) {
  if (!source) source = Camera::main(scene());
  if (!source) return nullptr;
  const Rect screen = source->pixelRect();
  if (!(x >= 0 && y >= 0 && x < screen.width && y < screen.height)) return nullptr;

  auto& pixel = shared().pixel;
  if (!pixel) {
    pixel = std::make_unique<RenderTarget>(
        IVec2(1), RenderTarget::Options{.filter = Texture::Filter::point, .depth = false});
  }
  Camera& own = object().getOrAdd<Camera>();
  own.copySettings(*source);
  own.target.reset();
  own.clear = Camera::Clear::color;
  own.background = {0, 0, 0, 1};
  own.aspect = source->actualAspect();

  // The middle of a block around the touch; at the border that of what is left of the block.
  const float fromBelow = flipOnY ? screen.height - y : y;
  const IVec2 touch(Vec2(x, fromBelow) / Vec2(screen.width, screen.height) * Vec2(screenSize));
  const IVec2 corner = touch - blockSize / 2;
  const IVec2 from = glm::max(corner, IVec2(0)), to = glm::min(corner + blockSize, screenSize - 1);
  const Vec2 middle((from + to) / 2);
  own.viewport = {-middle.x, -middle.y, screenSize.x, screenSize.y};  // all but that pixel lies outside

  OnPickRenderStart();
  own.drawInto(*pixel, Shader::named(ReplacementShaderPlusAlpha).get(), "SelectPerPixel");
  OnPickRenderEnd();
  return PickIDGenerator::FindObjectFromID(PickIDGenerator::color_2_renderid(pixel->read().at(0, 0)));
}

}  // namespace quav
