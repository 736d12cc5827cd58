#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/tween/tweens.h"
#include "foundation/content/alpha_sprite.h"
#include "media/picking/pick_id_generator.h"

namespace quav {

class SpriteRenderer;
class UIGameEntity;

// A small picture over a view that says what waits there. A derived class decides when, and shows it by
// `setVisible`; the HUD fades it out while a menu is open. Some kinds can be switched off by the player.
// Whoever taps it taps the view.
class NotificationIcon : public Component {
 public:
  static void describe(TypeBuilder<NotificationIcon>& type);

  virtual void Init(UIGameEntity& view);
  virtual void UpdateStatus() {}

  void SetOrder(int order);
  void FadeIn() { fadeTo(1); }
  void FadeOut() { fadeTo(0); }

 protected:
  bool ToggleEnabled() const;  // whether the player wants to see this kind
  void setVisible(bool visible);
  void SetSprite(const AlphaSprite& sprite);

  Ref<UIGameEntity> entity_;
  AlphaSprite alphaSprite_;

 private:
  void fadeTo(float alpha);

  std::string notificationKey_;  // among the player's options; empty for what is always shown
  Ref<SpriteRenderer> spriteRenderer_;
  PickId pickId_;
  TweenHandle fade_;
};

}  // namespace quav
