#include "island/overlay/notification_icon.h"

#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"
#include "ui/widgets/alpha_sprites.h"

namespace quav {

void NotificationIcon::describe(TypeBuilder<NotificationIcon>& type) {
  type.base<Component>();
  type.fields<&NotificationIcon::alphaSprite_, &NotificationIcon::notificationKey_,
              &NotificationIcon::spriteRenderer_>();
}

void NotificationIcon::Init(UIGameEntity& view) {
  entity_ = view;
  if (!spriteRenderer_) spriteRenderer_ = object().getInChildren<SpriteRenderer>(Inactive::include);
  pickId_ = PickIDGenerator::GenerateIDForObject(&view.object());  // a finger on the icon meets the view
  if (spriteRenderer_)
    spriteRenderer_->properties.set("_PickColor", PickIDGenerator::renderid_2_color(*pickId_));
  // A mirrored view shows its back, and that of its icon.
  const auto turnBack = [this](UIGameEntity& flipped) {
    if (spriteRenderer_) spriteRenderer_->flipX = flipped.Flipped();
  };
  view.onEntityFlipped.subscribe(this, turnBack);
  turnBack(view);
  playerOptions().OnNotificationPrefsUpdated.subscribe(this, [this](const std::string& key, bool) {
    if (key == notificationKey_) UpdateStatus();
  });
}

bool NotificationIcon::ToggleEnabled() const {
  return notificationKey_.empty() || playerOptions().GetPref(notificationKey_);
}

void NotificationIcon::setVisible(bool visible) {
  if (spriteRenderer_) spriteRenderer_->setEnabled(visible);
}

void NotificationIcon::SetSprite(const AlphaSprite& sprite) {
  if (auto* alpha = object().getInChildren<AlphaSpriteRenderer>(Inactive::include)) alpha->setSprite(sprite);
}

void NotificationIcon::SetOrder(int order) {
  if (spriteRenderer_) spriteRenderer_->sortingOrder = order;
}

void NotificationIcon::fadeTo(float alpha) {
  if (!spriteRenderer_) return;
  fade_.kill();
  fade_ = engine().tweens().to(alphaOf(*spriteRenderer_), alpha, {.duration = 0.3, .curve = Ease::sineInOut});
}

}  // namespace quav
