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

constexpr IVec2 bufferSize(256), blockSize(16);

struct Shared {
  Ref<SelectPerPixelManager> instance;
  std::unique_ptr<RenderTarget> buffer;  // used again by every pick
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

  auto& buffer = shared().buffer;
  if (!buffer) {
    buffer = std::make_unique<RenderTarget>(
        bufferSize, RenderTarget::Options{.filter = Texture::Filter::point, .depth = false});
  }
  Camera& own = object().getOrAdd<Camera>();
  own.copySettings(*source);
  own.target.reset();
  own.clear = Camera::Clear::color;
  own.background = {0, 0, 0, 1};
  own.viewport = {0, 0, 1, 1};
  own.aspect = source->actualAspect();

  OnPickRenderStart();
  own.drawInto(*buffer, Shader::named(ReplacementShaderPlusAlpha).get(), "SelectPerPixel");
  OnPickRenderEnd();

  // The middle of a block around the touch; at the border that of what is left of the block.
  const float fromBelow = flipOnY ? screen.height - y : y;
  const IVec2 touch(Vec2(x, fromBelow) / Vec2(screen.width, screen.height) * Vec2(bufferSize));
  const IVec2 corner = touch - blockSize / 2;
  const IVec2 from = glm::max(corner, IVec2(0)), to = glm::min(corner + blockSize, bufferSize - 1);
  const Picture pixel = buffer->read((from + to) / 2, IVec2(1));
  return PickIDGenerator::FindObjectFromID(PickIDGenerator::color_2_renderid(pixel.at(0, 0)));
}

}  // namespace quav
