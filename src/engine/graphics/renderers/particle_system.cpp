#include "engine/graphics/renderers/particle_system.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"

namespace quav {

void FieldTraits<NumberRange>::read(NumberRange& field, const Value& value, FieldContext& context) {
  Vec2 ends;
  if (value.isList()) {
    FieldTraits<Vec2>::read(ends, value, context);
  } else {
    ends = Vec2(static_cast<float>(value.number()));
  }
  field = {ends.x, ends.y};
}
Value FieldTraits<NumberRange>::write(const NumberRange& field, FieldContext& context) {
  return FieldTraits<Vec2>::write({field.min, field.max}, context);
}

void ParticleSystem::Burst::describe(TypeBuilder<Burst>& type) { type.fields<&Burst::time, &Burst::count>(); }

void ParticleSystem::describe(TypeBuilder<ParticleSystem>& type) {
  type.base<Renderer>();
  type.fields<&ParticleSystem::playsAtStart, &ParticleSystem::looping, &ParticleSystem::duration,
              &ParticleSystem::emits, &ParticleSystem::rate, &ParticleSystem::bursts,
              &ParticleSystem::maximum, &ParticleSystem::shape, &ParticleSystem::shapeScale,
              &ParticleSystem::life, &ParticleSystem::speed, &ParticleSystem::direction,
              &ParticleSystem::size, &ParticleSystem::angle, &ParticleSystem::spin,
              &ParticleSystem::startColor, &ParticleSystem::gravity, &ParticleSystem::colorOverLife,
              &ParticleSystem::sizeOverLife, &ParticleSystem::followsObject, &ParticleSystem::leavesWhenDone,
              &ParticleSystem::sprite, &ParticleSystem::sheet, &ParticleSystem::firstFrame,
              &ParticleSystem::playsFrames, &ParticleSystem::seed>();
  type.operation("Play", &ParticleSystem::play);
  type.operation("Stop", &ParticleSystem::stop);
  type.operation("Clear", &ParticleSystem::clear);
}

void ParticleSystem::play() {
  for (ParticleSystem* system : object().allInChildren<ParticleSystem>(Inactive::include)) system->start();
}
void ParticleSystem::stop() {
  for (ParticleSystem* system : object().allInChildren<ParticleSystem>(Inactive::include))
    system->playing_ = false;
}
void ParticleSystem::clear() {
  for (ParticleSystem* system : object().allInChildren<ParticleSystem>(Inactive::include))
    system->particles_.clear();
}

void ParticleSystem::start() {
  if (playing_) return;
  playing_ = true;
  time_ = due_ = 0;
  random_.seed(seed);
}

void ParticleSystem::OnActivated() {
  if (playsAtStart) start();
}

void ParticleSystem::OnLateFrame() {
  const auto seconds = static_cast<float>(engine().delta());
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.velocity += gravity * seconds;
    particle.position += particle.velocity * seconds;
    particle.angle += particle.spin * seconds;
  }
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
  if (playing_) step(seconds);
  if (leavesWhenDone && !isAlive()) object().destroy();
}

void ParticleSystem::step(float seconds) {
  const float from = time_;
  time_ += seconds;
  if (emits) {
    due_ += rate * seconds;
    for (const Burst& burst : bursts) {
      if (burst.time >= from && burst.time < time_) due_ += static_cast<float>(burst.count);
    }
    const int whole = std::clamp(truncateTo<int>(due_), 0, std::max(maximum, 0));
    due_ = std::max(0.0f, due_ - static_cast<float>(whole));
    emit(whole);
  }
  if (time_ < duration) return;
  time_ = 0;
  playing_ = looping;
}

// From 0 to just below 1, the same on every machine, which the standard's distributions do not promise.
float ParticleSystem::draw(NumberRange range) {
  const float part = static_cast<float>(random_() >> 7) / static_cast<float>(1 << 24);
  return range.min + (range.max - range.min) * part;
}

void ParticleSystem::emit(int count) {
  const Transform& place = object().transform();
  for (int i = 0; i < count && particles_.size() < static_cast<std::size_t>(std::max(maximum, 0)); ++i) {
    Vec3 start(0);
    if (shape == Shape::disc) {
      const float turn = glm::radians(draw({0, 360})), reach = std::sqrt(draw({0, 1}));
      start = Vec3(std::cos(turn), std::sin(turn), 0) * reach * shapeScale;
    } else if (shape == Shape::box) {
      start.x = draw({-0.5f, 0.5f}) * shapeScale.x;
      start.y = draw({-0.5f, 0.5f}) * shapeScale.y;
      start.z = draw({-0.5f, 0.5f}) * shapeScale.z;
    }
    const float heading = glm::radians(draw(direction));
    Vec3 velocity = Vec3(std::cos(heading), std::sin(heading), 0) * draw(speed);
    if (!followsObject) {
      start = place.pointToWorld(start);
      velocity = place.worldRotation() * velocity;
    }
    const float lives = std::max(0.001f, draw(life)), extent = draw(size), turned = draw(angle),
                turns = draw(spin);
    particles_.push_back({start, velocity, 0, lives, extent, turned, turns});
  }
}

Color ParticleSystem::colorAt(float part) const {
  if (colorOverLife.empty()) return startColor;
  const float at = part * static_cast<float>(colorOverLife.size() - 1);
  const auto index = static_cast<std::size_t>(at);
  const Color next = colorOverLife[std::min(index + 1, colorOverLife.size() - 1)];
  return startColor * mix(colorOverLife[index], next, at - static_cast<float>(index));
}

// The part of the texture that a particle shows after that part of its life.
Rect ParticleSystem::frameAt(float part) const {
  const Rect whole = sprite->uv();
  constexpr int most = 1000;
  const int columns = std::clamp(sheet.x, 1, most), rows = std::clamp(sheet.y, 1, most),
            last = columns * rows - 1;
  int frame = std::clamp(firstFrame, 0, last);
  if (playsFrames)
    frame = std::min(frame + static_cast<int>(part * static_cast<float>(last - frame + 1)), last);
  const float width = whole.width / static_cast<float>(columns),
              height = whole.height / static_cast<float>(rows);
  return {whole.x + width * static_cast<float>(frame % columns),
          whole.top() - height * static_cast<float>(frame / columns + 1), width, height};
}

Bounds ParticleSystem::bounds() const {
  if (particles_.empty()) return {};
  Bounds bounds{Vec3(INFINITY), Vec3(-INFINITY)};
  for (const Particle& particle : particles_) {
    bounds.min = glm::min(bounds.min, particle.position - particle.size / 2);
    bounds.max = glm::max(bounds.max, particle.position + particle.size / 2);
  }
  return followsObject ? bounds.transformed(object().transform().toWorld()) : bounds;
}

void ParticleSystem::OnDraw(RenderQueue& queue) {
  if (particles_.empty() || !sprite || !sprite->texture) return;
  Look look = this->look(queue);
  look.texture = sprite->texture.get();
  if (!sprite->secondaryTextures.empty()) look.secondaryTextures = &sprite->secondaryTextures;

  // They face the camera, whichever way their object is turned.
  const Quat facing = queue.camera().object().transform().worldRotation();
  const Vec3 right = facing * Vec3(1, 0, 0), up = facing * Vec3(0, 1, 0);
  const Transform& place = object().transform();
  const float scale = place.worldScale().x;

  auto quad = queue.addQuads(particles_.size(), look, drawOrder(queue, place.toWorld())).begin();
  for (const Particle& particle : particles_) {
    const float part = particle.age / particle.life;
    const float half = particle.size * scale * static_cast<float>(sizeOverLife.at(part)) / 2;
    const float turn = glm::radians(particle.angle);
    const Vec3 across = (right * std::cos(turn) + up * std::sin(turn)) * half;
    const Vec3 along = (up * std::cos(turn) - right * std::sin(turn)) * half;
    const Vec3 middle = followsObject ? place.pointToWorld(particle.position) : particle.position;
    const Rect uv = frameAt(part);
    const Color32 color = toColor32(colorAt(part));
    *quad++ = {middle - across - along, {uv.x, uv.y}, color};
    *quad++ = {middle + across - along, {uv.right(), uv.y}, color};
    *quad++ = {middle + across + along, {uv.right(), uv.top()}, color};
    *quad++ = {middle - across + along, {uv.x, uv.top()}, color};
  }
}

}  // namespace quav
