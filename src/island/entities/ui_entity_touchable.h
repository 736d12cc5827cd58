#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/renderers/renderer.h"
#include "engine/scene/routine.h"
#include "engine/tween/tweens.h"
#include "media/anim2d/anim_renderer_2d.h"
#include "media/anim2d/shader_to_shader_map.h"

namespace quav {

class UIGameEntity;

// Shows on the view above it, or beside it, that it is selected or moved: copies with another shader take the
// place of its materials, and it springs when it is touched.
class UIEntityTouchable : public Component {
 public:
  static void describe(TypeBuilder<UIEntityTouchable>& type);

  bool Selected() const { return selected_; }
  bool Moving() const { return moving_; }
  void setSelected(bool selected);
  void setMoving(bool moving);
  void Poke();  // it springs, from its own size on

  void OnCreated() override;
  void OnStarted() override;
  void OnActivated() override;
  void OnDeactivated() override;

 protected:
  virtual std::vector<Renderer*> GetRenderers() const;
  virtual TweenHandle DoPokeAnim();

  Ref<UIGameEntity> ent_;

 private:
  enum class Look { own, selected, moving };
  void show(Look look);
  void takeOff();
  Routine<> UpdateFade();

  // To shaders with "_Fade", which pulses, and "_TimeOffset". Whoever is drawn by another one keeps it.
  std::shared_ptr<ShaderToShaderMap> selectShaderMap_, movingShaderMap_;
  // The later of the two replaces the earlier, and the end of either gives the view its own look back.
  bool selected_ = false, moving_ = false;
  struct Changed {
    Ref<Renderer> renderer;
    Renderer::Materials original, shown;
    // Somebody else may have dressed it anew meanwhile.
    bool isOn() const { return renderer && renderer->sharedMaterials() == shown; }
  };
  std::vector<Changed> changed_;
  RoutineHandle pulse_;
  TweenHandle poke_;
};

// The same for a view that is a single mesh, without any animation.
class UIMeshRendererTouchable : public UIEntityTouchable {
 public:
  static void describe(TypeBuilder<UIMeshRendererTouchable>& type);
  void OnStarted() override {}
  void OnActivated() override {}

 protected:
  std::vector<Renderer*> GetRenderers() const override;
  TweenHandle DoPokeAnim() override;

 private:
  Ref<SceneObject> modelRoot_;  // what springs
  Ref<Renderer> meshRenderer_;
};

}  // namespace quav
