#include <cmath>

#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "media/anim2d/anim_2d_constants.h"
#include "media/anim2d/anim_renderer_2d.h"

namespace quav {

void AnimRenderer2D::BuildParticles() {
  const int first = animController_->nodeStatesParticleOffset();
  for (std::size_t i = 0; i < animData_->ParticleNodes.size(); ++i) {
    const auto& copied = animData_->ParticleNodes[i].ParticleSystemTemplate;
    if (!copied) continue;
    ParticleNodeView view{.nodeId = first + static_cast<int>(i), .go = copied->copy(scene(), &object())};
    Transform& place = view.go->transform();
    const Vec3 turned = place.angles();
    view.initialRotation = turned - 360.0f * glm::floor(turned / 360.0f);
    place.setPosition(Vec3(0));
    place.setRotation(Quat(1, 0, 0, 0));
    place.setScale(Vec3(1));
    if (auto* system = view.go->get<ParticleSystem>()) {
      view.ps = system;
      view.initialEmissionRate = system->rate;
      view.initialStartColor = system->startColor;
      system->stop();
    }
    view.go->setActive(false);
    nodeParticles_.push_back(view);
  }
  applySorting();
}

void AnimRenderer2D::UpdateParticles() {
  using Node = AnimData2DNode;
  if (!animController_) return;
  for (const ParticleNodeView& view : nodeParticles_) {
    if (!view.go || !view.ps) continue;
    const auto value = animController_->values(view.nodeId);
    const float emission = value[Node::EmissionRate];
    if (emission > 0.0001f) {
      const Color node{value[Node::ColorR], value[Node::ColorG], value[Node::ColorB],
                       value[Node::Opacity] * 0.01f};
      view.ps->startColor = view.initialStartColor * tintColor_ * node;
      view.ps->rate = emission * view.initialEmissionRate;
      if (!view.ps->isPlaying()) {
        view.go->setActive(true);
        view.ps->play();
      }
    } else if (view.ps->isPlaying()) {
      view.ps->stop();
    }
    if (!view.ps->isPlaying()) continue;

    // Deeper ones stand nearer to the camera, whichever side the object shows.
    const float nearer = value[Node::PosZ] * GLOBAL_RENDER_SCALE;
    view.go->transform().setPosition(
        animController_->GetNodePosition(view.nodeId, flipped_ ? -nearer : nearer));
    const Vec3 turned = glm::radians(view.initialRotation) +
                        Vec3(value[Node::RotationX], value[Node::RotationY], value[Node::RotationZ]);
    view.go->transform().setRotation(glm::angleAxis(turned.y, Vec3(0, 1, 0)) *
                                     glm::angleAxis(turned.x, Vec3(1, 0, 0)) *
                                     glm::angleAxis(turned.z, Vec3(0, 0, 1)));
  }
}

void AnimRenderer2D::KillParticles() {
  for (const ParticleNodeView& view : nodeParticles_) {
    if (view.go) view.go->destroy();
  }
  nodeParticles_.clear();
}

}  // namespace quav
