#include "menus/store/hint_widget.h"

#include "client/local/player_options.h"
#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
#include "menus/store/blade_menu_script.h"
#include "ui/core/hud_port.h"
#include "ui/core/tutorial_port.h"

namespace quav {

void HintWidget::describe(TypeBuilder<HintWidget>& type) {
  type.base<Component>();
  type.operation("SetHintSeen", &HintWidget::SetHintSeen);
}

void HintWidget::OnCreated() {
  const bool isKnown = playerOptions().decorationHintAcknowledged;
  if (isKnown || TutorialPort::current().isTeaching()) return object().destroy();
  object().require<TweenAlpha>().resetToStart();
  auto& shop = *object().getInParents<BladeMenuScript>();
  shop.CategoryChanged.subscribe(this, [this, &shop] {
    object().require<TweenAlpha>().play(shop.ActiveCategory() == EntityType::DECORATION);
  });
}

void HintWidget::SetHintSeen() {
  playerOptions().SetDecorationHintAcknowledged(true);
  auto& fade = object().require<TweenAlpha>();
  fade.onFinishedOnce.subscribe(this, [this] { object().destroy(); });
  fade.playBackward();
}

}  // namespace quav
