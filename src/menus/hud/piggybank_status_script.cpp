#include "menus/hud/piggybank_status_script.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/inventory/piggybank.h"
#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/context/contextbar_functions.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/piggybank.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

std::int32_t coinId() { return tuning().piggybankCoin.Id(); }
std::int64_t coins() { return GameServerState::Instance().activePlayer->inventory.count(coinId()); }

}  // namespace

void PiggybankStatusScript::describe(TypeBuilder<PiggybankStatusScript>& type) {
  type.base<Component>();
  type.fields<&PiggybankStatusScript::threshhold_>();
  type.needs<&PiggybankStatusScript::capacityLabel_, &PiggybankStatusScript::vaultScaleTween_>();
  type.operation("ShowPiggybank", &PiggybankStatusScript::ShowPiggybank);
}

void PiggybankStatusScript::OnStarted() {
  object().getInParents<HUDScript>()->ItemQuantityModified.subscribe(this,
                                                                     &PiggybankStatusScript::itemsChanged);
  currentCoins_ = coins();
}

// A little more is not worth a word, until it makes the next full amount.
void PiggybankStatusScript::itemsChanged(const InventoryEntityList& items) {
  const auto isCoin = [](const InventoryEntityPtr& item) { return item->getDatabaseID() == coinId(); };
  const std::int64_t now = coins();
  if (std::ranges::none_of(items, isCoin) || now == currentCoins_ || !GameStateManager::Instance().grid) {
    return;
  }
  if (now - currentCoins_ < threshhold_ && now % threshhold_ != 0) return;
  currentCoins_ = now;
  UpdateCapacity();
  vaultScaleTween_->playFromStart();
  slide(true);
  leavesAt_ = engine().time() + 3;
}

void PiggybankStatusScript::UpdateCapacity() {
  capacityLabel_->setText(groupedNumber(diamondsFrom(*piggybankCommand())));
}

void PiggybankStatusScript::slide(bool in) {
  auto& animator = object().require<Animator>();
  animator.resetTrigger(in ? "Exiting" : "Entering");
  animator.setTrigger(in ? "Entering" : "Exiting");
}

void PiggybankStatusScript::OnFrame() {
  if (leavesAt_ < 0 || engine().time() < leavesAt_) return;
  leavesAt_ = -1;
  slide(false);
}

void PiggybankStatusScript::ShowPiggybank() {
  const auto& grid = GameStateManager::Instance().grid;
  if (!grid) return;
  grid->DeselectEntity();
  openMenu("menu_piggybank");
}

}  // namespace quav
