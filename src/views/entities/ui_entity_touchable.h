#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"
#include "engine/scene/routine.h"
#include "engine/tween/tweens.h"
#include "views/anim2d/anim_renderer_2d.h"

namespace quav {

class UIGameEntity;

// For each shader the one that takes its place.
class ShaderToShaderMap : public Asset {
 public:
  static void describe(TypeBuilder<ShaderToShaderMap>& type);
  std::shared_ptr<const Shader> Get(const Shader& key) const;  // none when there is none

 private:
  std::map<std::string, std::string> map_;  // by name
};

// Shows on the view above it, or beside it, that it is selected or moved: its materials give way to copies
// with other shaders, and it springs when it is touched.
class UIEntityTouchable : public Component {
 public:
  static void describe(TypeBuilder<UIEntityTouchable>& type);

  bool Selected() const { return selected_; }
  bool Moving() const { return moving_; }
  void setSelected(bool selected);
  void setMoving(bool moving);
  void UpdateFade();  // every frame, while it is to pulse

  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;

 protected:
  virtual std::vector<Renderer*> GetRenderers() const;
  virtual TweenHandle DoPokeAnim();

  Ref<UIGameEntity> ent_;

 private:
  void OnSelect();
  void show();
  void takeOff();
  void OnAfterAnimChange(AnimRenderer2D&, const std::shared_ptr<AnimData2D>&,
                         const std::shared_ptr<AnimData2D>& now);
  void OnBeforeAnimChange(AnimRenderer2D&, const std::shared_ptr<AnimData2D>&,
                          const std::shared_ptr<AnimData2D>&);

  std::shared_ptr<ShaderToShaderMap> selectShaderMap_, movingShaderMap_;
  bool selected_ = false, moving_ = false;
  struct Changed {
    Ref<Renderer> renderer;
    Renderer::Materials original, shown;
  };
  std::vector<Changed> changed_;  // the renderers that show something else than their own materials
  TweenHandle poke_;
};

// The same for a view that is a single mesh.
class UIMeshRendererTouchable : public UIEntityTouchable {
 public:
  static void describe(TypeBuilder<UIMeshRendererTouchable>& type);

 protected:
  std::vector<Renderer*> GetRenderers() const override;
  TweenHandle DoPokeAnim() override;

 private:
  Ref<SceneObject> modelRoot_;  // what springs
  Ref<Renderer> meshRenderer_;
};

}  // namespace quav
