#include "island/popups/hatch_monster_menu_script.h"

#include "client/game_server_state.h"
#include "commands/crafting/selling.h"
#include "engine/engine.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "island/structures/ui_hatchery.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_static.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/fitted_animation.h"

namespace quav {
namespace {

std::string about(const MonsterStatic& monster, const char* key) {
  return VykLocalization::getString(key, {{"{MONSTER_SPECIES}", nameOf(monster)}});
}

}  // namespace

void HatchMonsterMenuScript::describe(TypeBuilder<HatchMonsterMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&HatchMonsterMenuScript::placeButton, &HatchMonsterMenuScript::sellButton,
             &HatchMonsterMenuScript::shareButton, &HatchMonsterMenuScript::notificationText_,
             &HatchMonsterMenuScript::objectAnim_>();
  type.operation("HatchCompletedMonster", &HatchMonsterMenuScript::HatchCompletedMonster);
  type.operation("SellCompletedMonster", &HatchMonsterMenuScript::SellCompletedMonster);
  type.operation("ShareCompletedMonster", &HatchMonsterMenuScript::ShareCompletedMonster);
}

void HatchMonsterMenuScript::Init(const MonsterStatic& monster, std::int32_t eggIndex) {
  Init();
  ScaleToScreen();
  monsterStatic_ = &monster;
  index_ = eggIndex;
  notificationText_->setText(about(monster, "CONFIRMATION_MONSTER_HATCH"));
  objectAnim_->ShowMonster(monster);
}

void HatchMonsterMenuScript::HatchCompletedMonster() {
  if (!target || isClosing()) return;
  const Ref<UIHatchery> hatchery = target->require<UIHatchery>();
  Button::setAllUsable(object(), false);
  ConfirmationSubmitted(*this, {.confirmed = true});
  CloseMenu();
  if (hatchery) hatchery->HatchCompletedMonster(index_);
}

Routine<> HatchMonsterMenuScript::sell() {
  if (!target || isClosing()) co_return;
  GameServerState& game = GameServerState::Instance();
  const auto sale = game.command<GameCraftQueueSell>(target->require<UIHatchery>().InstanceId(), index_);
  game.applyBestOffer(*sale);
  if (!game.isValidCommand(*sale, false)) co_return;
  const InventoryEntityList price = sale->reward(*game.activePlayer);
  if (price.empty()) co_return;
  const std::string text = VykLocalization::getString(
      "CONFIRMATION_SELL_MSG",
      {{"{MONSTER_NAME}", nameOf(*monsterStatic_)}, {"{SELL_PRICE}", amountText(*price.front())}});
  if (!co_await confirm(text) || !target) co_return;
  target->require<UIHatchery>().SellCompletedMonster(sale);
  UIManager::Instance()->PopAll();
}

void HatchMonsterMenuScript::ShareCompletedMonster() {
  engine().platform().links().share(about(*monsterStatic_, "SOCIAL_MESSAGE_BREED"));
}

}  // namespace quav
