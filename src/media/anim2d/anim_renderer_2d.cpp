#include "media/anim2d/anim_renderer_2d.h"

#include <utility>

#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/scene.h"
#include "media/anim2d/anim_2d_constants.h"
#include "media/anim2d/anim_2d_material_cache.h"
#include "media/picking/select_per_pixel_manager.h"

namespace quav {

void AnimRenderer2D::describe(TypeBuilder<AnimRenderer2D>& type) {
  type.base<Component>();
  type.field("AnimData", &AnimRenderer2D::animData_);
  type.field("faceCamera", &AnimRenderer2D::FaceCamera);
  type.fields<&AnimRenderer2D::tintColor_, &AnimRenderer2D::RenderQueue, &AnimRenderer2D::BakedBaseline,
              &AnimRenderer2D::PickingEnabled, &AnimRenderer2D::KillOnDisable>();
  type.field("SortingLayerName", &AnimRenderer2D::sortingLayer_);
  type.field("SortingLayerOrder", &AnimRenderer2D::sortingOrder_);
}

// --- the animation

void AnimRenderer2D::SetAnimData(std::shared_ptr<AnimData2D> data, float startTime,
                                 std::shared_ptr<AnimController2D> controller,
                                 std::optional<AnimData2DProperties> properties) {
  const auto old = animData_;
  OnBeforeAnimChange(*this, old, data);
  const auto materials = meshRenderer_ ? meshRenderer_->sharedMaterials() : Renderer::Materials();
  Kill();
  animData_ = data;
  startTime_ = startTime;
  animController_ = std::move(controller);
  animProperties_ = properties;
  Initialize();  // the new animation often has the same materials, which are still here
  OnAfterAnimChange(*this, old, data);
}

void AnimRenderer2D::Initialize() {
  meshRenderer_ = object().getOrAdd<quav::MeshRenderer>();
  applySorting();
  if (animData_) {
    SetupController();
    takeMaterials();
    if (PickingEnabled) takePickId();
    if (FaceCamera) face();
    if (nodeParticles_.empty()) BuildParticles();
    OnAnimControllerUpdate();
  }
  OnInit();
}

void AnimRenderer2D::SetupController() {
  if (animController_) {
    animController_->Init(animData_);
  } else {
    if (BakedBaseline) {
      if (!animProperties_) animProperties_.emplace();
      animProperties_->bakedBaseline = true;
    }
    animController_ = AnimController2DCache::Instance()->Acquire(animData_, animProperties_);
    isControllerShared_ = true;
  }
  animController_->OnUpdate.unsubscribe(this, &AnimRenderer2D::OnAnimControllerUpdate);
  animController_->OnUpdate.subscribe(this, &AnimRenderer2D::OnAnimControllerUpdate);
}

void AnimRenderer2D::takeMaterials() {
  Renderer::Materials materials;
  for (MaterialProperties look : animController_->Materials()) {
    look.color = tintColor_;
    look.renderQueue = RenderQueue;
    materials.push_back(Anim2DMaterialCache::CreateMaterial(look));
  }
  meshRenderer_->setSharedMaterials(std::move(materials));
}

void AnimRenderer2D::takePickId() {
  pickId_ = PickIDGenerator::GenerateIDForObject(&object());
  OnPickRenderStart();
  if (auto* manager = SelectPerPixelManager::Instance()) {
    manager->OnPickRenderStart.subscribe(this, &AnimRenderer2D::OnPickRenderStart);
  }
}

void AnimRenderer2D::OnPickRenderStart() {
  if (meshRenderer_) meshRenderer_->properties.set("_PickColor", PickIDGenerator::renderid_2_color(*pickId_));
}

void AnimRenderer2D::OnAnimControllerUpdate() {
  if (meshRenderer_) meshRenderer_->mesh = animController_->Mesh();
  UpdateParticles();
}

void AnimRenderer2D::letGo() {
  if (animController_) animController_->OnUpdate.unsubscribe(this, &AnimRenderer2D::OnAnimControllerUpdate);
  animController_.reset();
  isControllerShared_ = false;
  if (meshRenderer_) {
    meshRenderer_->setSharedMaterials({});
    meshRenderer_->mesh.reset();
  }
  if (SelectPerPixelManager::Exists()) {
    SelectPerPixelManager::Instance()->OnPickRenderStart.unsubscribe(this,
                                                                     &AnimRenderer2D::OnPickRenderStart);
  }
  pickId_.reset();
}

void AnimRenderer2D::Kill() {
  letGo();
  KillParticles();
}

// --- playing

void AnimRenderer2D::setAnimProperties(std::optional<AnimData2DProperties> properties) {
  const bool isSame = std::exchange(animProperties_, properties) == properties;
  if (!isControllerShared_ || isSame) return;
  Kill();
  Initialize();
}

void AnimRenderer2D::setTimeScale(float scale) {
  if (animController_) animController_->TimeScale = scale;
}

void AnimRenderer2D::setCurrentTime(float time) {
  if (animController_) animController_->setCurrentTime(time);
}

void AnimRenderer2D::ForceRefreshEverything() {
  if (animController_) animController_->OnFrame(0.001f);
}

// --- the look

void AnimRenderer2D::setTintColor(Color color) {
  const Color away = color - tintColor_;
  if (away.r * away.r + away.g * away.g + away.b * away.b + away.a * away.a < 1e-10f) return;
  tintColor_ = color;
  if (!animController_ || !meshRenderer_) return;
  takeMaterials();
  OnInit();
}

void AnimRenderer2D::setFlipped(bool flipped) {
  flipped_ = flipped;
  face();
  UpdateParticles();
}

// Mirrored, it shows the camera its back.
void AnimRenderer2D::face() {
  const Quat towards = facingCamera(scene());
  object().transform().setWorldRotation(flipped_ ? towards * Quat(0, 0, 1, 0) : towards);
}

void AnimRenderer2D::setSortingLayerName(SortingLayer layer) {
  sortingLayer_ = layer;
  applySorting();
}

void AnimRenderer2D::setSortingLayerOrder(int order) {
  sortingOrder_ = order;
  applySorting();
}

void AnimRenderer2D::applySorting() {
  const auto apply = [this](Renderer& renderer) {
    renderer.sortingLayer = sortingLayer_;
    renderer.sortingOrder = sortingOrder_;
  };
  if (meshRenderer_) apply(*meshRenderer_);
  for (const ParticleNodeView& view : nodeParticles_) {
    if (!view.go) continue;
    for (ParticleSystem* system : view.go->allInChildren<ParticleSystem>(Inactive::include)) apply(*system);
  }
}

// --- parts

Vec3 AnimRenderer2D::GetNodeLocalPosition(int nodeId, float zOffset) const {
  return animController_ ? animController_->GetNodePosition(nodeId, zOffset) : Vec3(0);
}

Vec3 AnimRenderer2D::GetNodeLocalScale(int nodeId) const {
  return animController_ ? animController_->GetNodeScale(nodeId) : Vec3(1);
}

Vec3 AnimRenderer2D::GetNodeWorldPosition(int nodeId) const {
  return object().transform().worldPosition() + facingCamera(scene()) * GetNodeLocalPosition(nodeId);
}

// --- moments

void AnimRenderer2D::OnActivated() {
  OnBeforeAnimChange(*this, nullptr, animData_);
  if (!animController_) Initialize();
  OnAfterAnimChange(*this, nullptr, animData_);
}

void AnimRenderer2D::OnDeactivated() {
  OnBeforeAnimChange(*this, animData_, nullptr);
  if (KillOnDisable) letGo();
  OnAfterAnimChange(*this, animData_, nullptr);
}

void AnimRenderer2D::OnLateFrame() {
  if (animController_ && !isControllerShared_) animController_->OnFrame(static_cast<float>(engine().delta()));
}

void AnimRenderer2D::OnAppQuitting() { Kill(); }

}  // namespace quav
