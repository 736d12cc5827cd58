#include "menus/hud/tooltip_script.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "island/entities/ui_game_entity.h"
#include "island/scene_object_selection.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/player/entities/monster.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/followers.h"

namespace quav {

void TooltipScript::describe(TypeBuilder<TooltipScript>& type) {
  type.base<Component>();
  type.needs<&TooltipScript::plate_, &TooltipScript::label_>();
}

void TooltipScript::OnFrame() {
  constexpr double patience = 0.4;
  const Input& input = engine().input();
  const Vec2 mouse = input.mousePosition();
  const bool isClicking = !input.touches().empty();
  if (isClicking || mouse != mouse_) {
    mouse_ = mouse;
    restsSince_ = engine().time();
    isAnswered_ = isClicking;
    plate_->object().setActive(false);
  }
  if (isAnswered_ || engine().time() - restsSince_ < patience) return;
  isAnswered_ = true;
  const auto menus = UIManager::Instance();
  if (!menus || menus->ActiveMenus() > 0 || menus->HUDElementTouched(mouse)) return;
  const auto* view = SceneObjectSelection::viewOf(SceneObjectSelection::SelectAt(scene(), mouse));
  if (view && view->staticData) showName(*view);
}

void TooltipScript::showName(const UIGameEntity& view) {
  constexpr Vec2 belowFeet(0, -0.35f);
  const std::string kind = nameOf(*view.staticData);
  const auto* monster = dynamic_cast<const Monster*>(view.InstanceItem().get());
  const bool hasOwn = monster && !monster->name.empty() && monster->name != kind;
  label_->setText(hasOwn ? monster->name + ", " + kind : kind);
  plate_->object().setActive(!kind.empty());
  plate_->Init(view.object(), belowFeet);
}

}  // namespace quav
