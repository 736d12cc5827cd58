#include "menus/store/hint_widget.h"

#include "client/local/player_options.h"
#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/widget_collider.h"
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
  object().require<WidgetCollider>().setEnabled(false);
  auto& shop = *object().getInParents<BladeMenuScript>();
  shop.CategoryChanged.subscribe(
      this, [this, &shop] { SetVisible(shop.ActiveCategory() == EntityType::DECORATION); });
}

void HintWidget::SetVisible(bool visible) {
  object().require<WidgetCollider>().setEnabled(visible);
  object().require<TweenAlpha>().play(visible);
  object().require<TweenPosition>().play(visible);
}

void HintWidget::SetHintSeen() {
  playerOptions().SetDecorationHintAcknowledged(true);
  object().require<TweenAlpha>().onFinishedOnce.subscribe(this, [this] { object().destroy(); });
  SetVisible(false);
}

}  // namespace quav
