#include "island/overlay/monster_display_widget.h"

#include "engine/animator/animator.h"
#include "engine/graphics/shaders/material.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "ui/core/hud_port.h"
#include "ui/widgets/fitted_animation.h"
#include "ui/widgets/followers.h"

namespace quav {

void MonsterDisplayWidget::describe(TypeBuilder<MonsterDisplayWidget>& type) {
  type.base<Component>();
  type.needs<&MonsterDisplayWidget::monster_>();
  type.operation("DestroyDisplay", &MonsterDisplayWidget::DestroyDisplay);
}

MonsterDisplayWidget* MonsterDisplayWidget::show(const Template& source, const UIGameEntity& target,
                                                 const WorldEntity& monster) {
  SceneObject* root = HudPort::current().elementRoot();
  if (!root) return nullptr;
  auto& shown = source.copy(target.scene(), root).require<MonsterDisplayWidget>();
  shown.Init(target, monster);
  return &shown;
}

void MonsterDisplayWidget::Init(const UIGameEntity& target, const WorldEntity& monster) {
  target_ = target;
  const AnimRenderer2D* picture = target.GetAnimRenderer();
  const bool hasPlace = picture && picture->AnimController() &&
                        picture->AnimController()->FindNodeIDByName("controlpoint_monster") >= 0;
  object().getOrAdd<UIFollowAnimNode>().Init(target.object(),
                                             hasPlace ? "controlpoint_monster" : "controlpoint_effectcenter");
  SetupMonsterAnim(monster);
}

void MonsterDisplayWidget::SetupMonsterAnim(const WorldEntity& monster) {
  const auto* shown = dynamic_cast<const Monster*>(&monster);
  if (shown && shown->getMonsterStatic()) {
    monster_->ShowMonster(*shown->getMonsterStatic(), shown->costumeEquipped);
  }
  object().require<Animator>().setTrigger("ShowDisplay");
}

// A menu about the view would lie below it.
void MonsterDisplayWidget::OnFrame() {
  if (target_ && target_->HasMenu()) Hide();
}

void MonsterDisplayWidget::Hide() { object().require<Animator>().setTrigger("HideDisplay"); }
void MonsterDisplayWidget::DestroyDisplay() { object().destroy(); }

void CaveMonsterDisplayWidget::describe(TypeBuilder<CaveMonsterDisplayWidget>& type) {
  type.base<MonsterDisplayWidget>();
  type.needs<&CaveMonsterDisplayWidget::rotatingSprite_, &CaveMonsterDisplayWidget::rotatingAlphaMaskShader_,
             &CaveMonsterDisplayWidget::alphaMask_>();
}

void CaveMonsterDisplayWidget::SetupMonsterAnim(const WorldEntity& monster) {
  MonsterDisplayWidget::SetupMonsterAnim(monster);
  const auto material = std::make_shared<Material>(rotatingAlphaMaskShader_);
  material->set("_Mask", alphaMask_);
  rotatingSprite_->setMaterial(material);
}

}  // namespace quav
