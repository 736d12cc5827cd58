#include "engine/graphics/graphics.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <glm/gtc/matrix_transform.hpp>
#include <limits>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/display.h"
#include "engine/graphics/render_target.h"
#include "engine/graphics/shaders/shader_program.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

// Where covers hide what is behind them, the depth buffer keeps no distances but how many covers had been
// drawn by then: the more, the nearer.
constexpr int mostCovers = 1 << 16;
float depthAfter(float covers) { return 1 - std::min(covers / mostCovers, 1.0f); }

// Whether any of the triangles may be seen.
bool isInView(const Mat4& viewProjection, std::span<const Vertex> vertices,
              std::span<const std::uint32_t> indices) {
  for (; indices.size() >= 3; indices = indices.subspan(3)) {
    Vec2 least(std::numeric_limits<float>::max()), most(std::numeric_limits<float>::lowest());
    for (const std::uint32_t index : indices.first(3)) {
      const Vec4 corner = viewProjection * Vec4(vertices[index].position, 1);
      if (corner.w <= 0) return true;  // beside the camera, where there is no place on the screen
      least = glm::min(least, Vec2(corner) / corner.w);
      most = glm::max(most, Vec2(corner) / corner.w);
    }
    if (least.x <= 1 && most.x >= -1 && least.y <= 1 && most.y >= -1) return true;
  }
  return false;
}

}  // namespace

Graphics::Graphics(Engine& engine) : engine_(engine), size_(glm::max(engine.options().size, IVec2(1))) {
  if (engine.options().display == EngineOptions::Display::none) return;
  display_ = std::make_unique<Display>(engine.options());
  if (SDL_Window* window = display_->window()) SDL_GL_GetDrawableSize(window, &size_.x, &size_.y);

  glBindVertexArray(vertexArray_.make());
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_.make());
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_.make());
  const auto attribute = [](unsigned index, int count, unsigned type, bool isFraction, std::size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, isFraction, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
  };
  attribute(0, 3, GL_FLOAT, false, offsetof(Vertex, position));
  attribute(1, 2, GL_FLOAT, false, offsetof(Vertex, uv));
  attribute(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
}

Graphics::~Graphics() = default;

bool Graphics::isMinimised() const { return window() && SDL_GetWindowFlags(window()) & SDL_WINDOW_MINIMIZED; }

void Graphics::comeForward() {
  if (isMinimised()) SDL_RestoreWindow(window());
  if (window()) SDL_RaiseWindow(window());
}

void Graphics::toggleFullScreen() {
  if (!window()) return;
  const bool isFull = SDL_GetWindowFlags(window()) & SDL_WINDOW_FULLSCREEN_DESKTOP;
  SDL_SetWindowFullscreen(window(), isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

bool Graphics::hasCard() const {
  const char* renderer = display_ ? reinterpret_cast<const char*>(glGetString(GL_RENDERER)) : nullptr;
  return renderer && !std::string_view(renderer).starts_with("llvmpipe");
}

SDL_Window* Graphics::window() const { return display_ ? display_->window() : nullptr; }

void Graphics::resize(IVec2 size) { size_ = glm::max(size, IVec2(1)); }

std::vector<Camera*> Graphics::cameras() const {
  std::vector<Camera*> cameras;
  std::ranges::copy_if(cameras_, std::back_inserter(cameras), &Camera::isActive);
  std::ranges::stable_sort(cameras, {}, &Camera::depth);
  return cameras;
}

void Graphics::draw() {
  if (!display_) return;
  // Off screen nobody sees a frame until somebody asks for it, and filling its pixels is most of the work.
  if (!window()) return drawCameras(nullptr);
  if (const auto most = shownFrames()) {
    if (std::chrono::steady_clock::now() - shown_ < std::chrono::duration<double>(1.0 / *most)) return;
  }
  IVec2 size;
  SDL_GL_GetDrawableSize(window(), &size.x, &size.y);
  if (size.x > 0 && size.y > 0) resize(size);  // a minimised one has none
  RenderTarget screen(size_, {.window = true});
  drawCameras(&screen);
  display_->present();
  shown_ = std::chrono::steady_clock::now();
}

std::shared_ptr<const void> Graphics::hurry(int shownFrames) {
  std::erase_if(hurries_, [](const auto& hurry) { return hurry.expired(); });
  const auto hurry = std::make_shared<const int>(std::max(shownFrames, 1));
  hurries_.push_back(hurry);
  return hurry;
}

std::optional<int> Graphics::shownFrames() const {
  std::optional<int> fewest;
  for (const auto& hurry : hurries_) {
    if (const auto frames = hurry.lock()) fewest = std::min(fewest.value_or(*frames), *frames);
  }
  return fewest;
}

// Without a screen it only finds out what there is to draw.
void Graphics::drawCameras(RenderTarget* screen) {
  drawCalls_ = 0;
  if (screen) screen->clear({0, 0, 0, 1});
  // What the last camera shows may hide what the first one sees, so that the screen waits for all of them.
  std::size_t count = 0;
  for (Camera* camera : cameras()) {
    if (count == views_.size()) views_.emplace_back();
    View& view = views_[count];
    try {
      const auto target = camera->target;  // which OnBeforeDraw may change
      collect(view, *camera);
      if (!screen) {
        drawCalls_ += static_cast<int>(view.queue.batches().size());
      } else if (target) {
        draw(view, *target);
      } else {
        ++count;
      }
    } catch (...) {
      Log::currentException("drawing failed");
    }
  }
  if (!screen) return;
  const std::span views(views_.data(), count);
  hideCovered(views, *screen);
  for (const View& view : views) {
    try {
      draw(view, *screen);
    } catch (...) {
      Log::currentException("drawing failed");
    }
  }
}

// Fills the queue with what the camera sees.
void Graphics::collect(View& view, Camera& camera) {
  view.camera = &camera;
  view.coversBefore = -1;
  engine_.scene().beforeDraw(camera);
  view.queue.begin(camera);
  engine_.scene().draw(view.queue);
  view.queue.finish();
}

// Leaves in the screen's depth buffer which cover is the last over each pixel. Nothing that is drawn before
// that one needs to be worked out there.
void Graphics::hideCovered(std::span<View> views, const RenderTarget& screen) {
  // An effect shows what is behind a cover elsewhere, and solid things need the depth buffer for themselves.
  const auto isSimple = [](const View& view) {
    return !view.camera->effect && view.camera->viewport == Rect{0, 0, 1, 1} &&
           std::ranges::all_of(view.queue.batches(), [](const RenderQueue::Batch& batch) {
             return batch.look.material->shader()->isTransparent();
           });
  };
  if (!std::ranges::all_of(views, isSimple)) return;
  std::vector<Vertex> corners;
  int covers = 0;
  for (View& view : views) {
    view.coversBefore = covers;
    for (const RenderQueue::Cover& cover : view.queue.covers()) {
      const float depth = depthAfter(static_cast<float>(covers++) + 0.5f);
      for (const int i : {0, 1, 2, 0, 2, 3})
        corners.push_back({Vec3(cover.corners[i], 2 * depth - 1), {}, {}});
    }
  }
  if (corners.empty()) return;

  screen.bind();
  glViewport(0, 0, size_.x, size_.y);
  glDisable(GL_SCISSOR_TEST);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glDepthMask(true);
  glDepthRangef(0, 1);
  glDisable(GL_BLEND);
  glColorMask(false, false, false, false);
  glBindVertexArray(vertexArray_.name());
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_.name());
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(std::span(corners).size_bytes()), corners.data(),
               GL_STREAM_DRAW);
  const Material& plain = *Material::plain();
  plain.shader()->program(false).use({.material = &plain}, Mat4(1), Mat4(1), 0);
  glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(corners.size()));
  glColorMask(true, true, true, true);
}

void Graphics::draw(Camera& camera, RenderTarget& target, const Shader* replacement, std::string_view tag) {
  if (!display_) return;
  View view;
  collect(view, camera);
  draw(view, target, replacement, tag);
}

void Graphics::draw(const View& view, RenderTarget& target, const Shader* replacement, std::string_view tag) {
  const Camera& camera = *view.camera;
  target.bind();
  const Vec2 size(target.size());
  const IVec2 start(glm::round(Vec2(camera.viewport.x, camera.viewport.y) * size));
  const IVec2 end(glm::round(Vec2(camera.viewport.right(), camera.viewport.top()) * size));
  // What is larger than the target is cut off.
  const IVec2 from = glm::clamp(start, IVec2(0), target.size()),
              to = glm::clamp(end, IVec2(0), target.size());
  const IVec2 extent = glm::max(to - from, IVec2(0));
  Mat4 cut(1);
  if (extent.x > 0 && extent.y > 0 && extent != end - start) {
    const Vec2 whole(end - start), seen(extent), shift = Vec2(start + end - from - to) / seen;
    cut = glm::scale(glm::translate(cut, Vec3(shift, 0)), Vec3(whole / seen, 1));
  }
  glViewport(from.x, from.y, extent.x, extent.y);
  glScissor(from.x, from.y, extent.x, extent.y);
  glEnable(GL_SCISSOR_TEST);
  glDepthMask(true);
  if (camera.clear != Camera::Clear::nothing) {
    const Color color = camera.background;
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear((view.coversBefore < 0 ? GL_DEPTH_BUFFER_BIT : 0) |
            (camera.clear == Camera::Clear::color ? GL_COLOR_BUFFER_BIT : 0));
  }

  const Mat4 viewProjection = cut * camera.projectionMatrix() * camera.viewMatrix();
  submit(view.queue, viewProjection, view.coversBefore, replacement, tag);
  if (camera.effect && !replacement) applyEffect(view, viewProjection, target);
}

// Draws what the queue holds, after so many covers.
void Graphics::submit(const RenderQueue& queue, const Mat4& viewProjection, int covers,
                      const Shader* replacement, std::string_view tag) {
  const auto vertices = queue.vertices();
  const auto indices = queue.indices();
  glBindVertexArray(vertexArray_.name());
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_.name());
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(),
               GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(),
               GL_STREAM_DRAW);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);  // colours come multiplied by their opacity

  if (covers < 0) glDepthRangef(0, 1);
  auto nextCover = queue.covers().begin();

  const auto time = static_cast<float>(engine_.time());
  const Mat4 view = queue.camera().viewMatrix();
  for (const RenderQueue::Batch& batch : queue.batches()) {
    if (covers >= 0) {
      const auto number = static_cast<std::size_t>(&batch - queue.batches().data());
      for (; nextCover != queue.covers().end() && nextCover->batch <= number; ++nextCover) ++covers;
      const float depth = depthAfter(static_cast<float>(covers));
      glDepthRangef(depth, depth);
    }
    const Shader& own = *batch.look.material->shader();
    if (replacement && !tag.empty() && !own.hasTag(tag)) continue;
    // Who looks for what is under a finger sees one pixel, and needs no pictures from elsewhere.
    if (replacement &&
        !isInView(viewProjection, vertices, indices.subspan(batch.firstIndex, batch.indexCount)))
      continue;
    const Shader& shader = replacement ? *replacement : own;
    if (!shader.program(batch.look.clip).use(batch.look, viewProjection, view, time)) continue;
    shader.isTransparent() ? glEnable(GL_BLEND) : glDisable(GL_BLEND);
    glDepthMask(!shader.isTransparent());
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(batch.firstIndex * sizeof(std::uint32_t)));
    ++drawCalls_;
  }
}

void Graphics::applyEffect(const View& view, const Mat4& viewProjection, const RenderTarget& target) {
  const Camera& camera = *view.camera;
  PropertyBlock properties;
  if (camera.depthTextureMode == Camera::DepthTextureMode::Depth) {
    RenderTarget depth(target.size(), {.filter = Texture::Filter::point});
    depth.clear({1, 1, 1, 1});
    glEnable(GL_SCISSOR_TEST);
    submit(view.queue, viewProjection, -1, Shader::builtIn("CameraDepth").get());
    properties.set("_CameraDepthTexture", depth.texture());
  }
  RenderTarget drawn(target.size());
  drawn.bind();
  const auto [width, height] = std::pair(target.size().x, target.size().y);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target.frameBuffer_.name());
  glDisable(GL_SCISSOR_TEST);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);

  target.bind();
  glEnable(GL_SCISSOR_TEST);  // it ends with the camera's part of the screen
  glViewport(0, 0, width, height);
  glDepthMask(true);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  RenderQueue queue;
  queue.begin(camera);
  const auto quad = queue.addQuads(
      1, {.material = camera.effect.get(), .texture = drawn.texture().get(), .properties = &properties}, {});
  for (int i = 0; i < 4; ++i) {
    const Vec2 corner(i == 1 || i == 2, i >= 2);
    quad[i] = {Vec3(corner * 2.0f - 1.0f, 0), corner, {255, 255, 255, 255}};
  }
  queue.finish();
  submit(queue, Mat4(1));
}

Picture Graphics::screenshot() {
  RenderTarget screen(size_);
  if (display_) drawCameras(&screen);
  return screen.read();
}

}  // namespace quav
