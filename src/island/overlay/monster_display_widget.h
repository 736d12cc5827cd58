#pragma once

#include <memory>

#include "engine/scene/scene_object.h"

namespace quav {

class FittedAnimation;
class Shader;
class SpriteWidget;
class Template;
class Texture;
class UIGameEntity;
class WorldEntity;

// Shows over a structure which monster is in it: on a journey, in a cave. The view makes one when it is
// selected, and hides it when it no longer is.
class MonsterDisplayWidget : public Component {
 public:
  static void describe(TypeBuilder<MonsterDisplayWidget>& type);

  // None without a HUD.
  static MonsterDisplayWidget* show(const Template& source, const UIGameEntity& target,
                                    const WorldEntity& monster);
  virtual void SetupMonsterAnim(const WorldEntity& monster);
  void Hide();            // it is destroyed once it is out of sight
  void DestroyDisplay();  // for the template
  void OnFrame() override;

 private:
  void Init(const UIGameEntity& target, const WorldEntity& monster);

  Ref<const UIGameEntity> target_;
  Ref<FittedAnimation> monster_;
};

// The same before a picture that turns behind a mask.
class CaveMonsterDisplayWidget : public MonsterDisplayWidget {
 public:
  static void describe(TypeBuilder<CaveMonsterDisplayWidget>& type);
  void SetupMonsterAnim(const WorldEntity& monster) override;

 private:
  Ref<SpriteWidget> rotatingSprite_;
  std::shared_ptr<Shader> rotatingAlphaMaskShader_;  // gets the mask as "_Mask"
  std::shared_ptr<Texture> alphaMask_;
};

// What a wishing well can show of a wish, in the same way.
class WishingWellCoinDisplayWidget final : public CaveMonsterDisplayWidget {
 public:
  static void describe(TypeBuilder<WishingWellCoinDisplayWidget>& type) {
    type.base<CaveMonsterDisplayWidget>();
  }
};

}  // namespace quav
