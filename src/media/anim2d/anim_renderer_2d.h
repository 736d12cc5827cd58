#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/graphics/renderers/mesh_renderer.h"
#include "media/anim2d/anim_controller_2d_cache.h"
#include "media/picking/pick_id_generator.h"

namespace quav {

class ParticleSystem;

// Shows an animation on its object, turned towards the camera. Whoever shows the same animation shares its
// controller, unless the owner brings one of its own.
class AnimRenderer2D : public Component {
 public:
  static void describe(TypeBuilder<AnimRenderer2D>& type);

  static constexpr float DEFAULT_START_TIME = -999999;

  // --- the animation
  const std::shared_ptr<AnimData2D>& AnimData() const { return animData_; }
  // An own controller begins with the animation and is moved by this renderer alone.
  void SetAnimData(std::shared_ptr<AnimData2D> data, float startTime = DEFAULT_START_TIME,
                   std::shared_ptr<AnimController2D> controller = nullptr,
                   std::optional<AnimData2DProperties> properties = {});
  float StartTime() const { return startTime_; }
  Event<> OnInit;
  using AnimChangeEvent =
      Event<AnimRenderer2D&, const std::shared_ptr<AnimData2D>&, const std::shared_ptr<AnimData2D>&>;
  AnimChangeEvent OnBeforeAnimChange, OnAfterAnimChange;  // with the old animation and the new one

  // --- playing
  const std::shared_ptr<AnimController2D>& AnimController() const { return animController_; }
  const std::optional<AnimData2DProperties>& animProperties() const { return animProperties_; }
  void setAnimProperties(std::optional<AnimData2DProperties> properties);
  float TimeScale() const { return animController_ ? animController_->TimeScale : 0; }
  void setTimeScale(float scale);
  float CurrentTime() const { return animController_ ? animController_->CurrentTime() : 0; }
  void setCurrentTime(float time);
  void ForceRefreshEverything();

  // --- the look
  Color TintColor() const { return tintColor_; }
  void setTintColor(Color color);
  bool Flipped() const { return flipped_; }
  void setFlipped(bool flipped);
  SortingLayer SortingLayerName() const { return sortingLayer_; }
  void setSortingLayerName(SortingLayer layer);
  int SortingLayerOrder() const { return sortingOrder_; }
  void setSortingLayerOrder(int order);
  quav::MeshRenderer* MeshRenderer() const { return meshRenderer_.get(); }
  const quav::PickId& PickId() const { return pickId_; }  // none when it cannot be picked

  // --- parts
  Vec3 GetNodeLocalPosition(int nodeId, float zOffset = 0) const;
  Vec3 GetNodeLocalScale(int nodeId) const;
  Vec3 GetNodeWorldPosition(int nodeId) const;

  // --- settings
  bool FaceCamera = true;
  int RenderQueue = 0;  // added to that of the shaders
  bool BakedBaseline = false;
  bool PickingEnabled = true;
  bool KillOnDisable = true;  // a hidden one lets go of its controller

  // Lets go of everything, and builds it again.
  void Kill();
  void Initialize();

  void OnActivated() override;
  void OnDeactivated() override;
  void OnLateFrame() override;
  void OnDestroyed() override { Kill(); }
  void OnAppQuitting() override;

 private:
  struct ParticleNodeView {
    int nodeId;
    Ref<SceneObject> go;
    Ref<ParticleSystem> ps{};
    float initialEmissionRate = 0;
    Color initialStartColor{};
    Vec3 initialRotation{0};  // degrees
  };

  void SetupController();
  void takePickId();
  void face();
  void applySorting();
  void OnAnimControllerUpdate();
  void OnPickRenderStart();
  void takeMaterials();
  void letGo();

  void BuildParticles();
  void UpdateParticles();
  void KillParticles();

  std::shared_ptr<AnimData2D> animData_;
  std::optional<AnimData2DProperties> animProperties_;
  float startTime_ = DEFAULT_START_TIME;
  std::shared_ptr<AnimController2D> animController_;
  bool isControllerShared_ = false;
  Ref<quav::MeshRenderer> meshRenderer_;
  Color tintColor_;
  bool flipped_ = false;
  SortingLayer sortingLayer_ = SortingLayer::standard;
  int sortingOrder_ = 0;
  quav::PickId pickId_;
  std::vector<ParticleNodeView> nodeParticles_;
};

}  // namespace quav
