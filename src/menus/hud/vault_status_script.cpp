#include "menus/hud/vault_status_script.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/widget.h"
#include "media/sounds/audio_manager.h"
#include "menus/hud/collected_item.h"
#include "model/catalogue/all_data.h"
#include "model/player/player_state.h"
#include "model/rules/space.h"

namespace quav {

VaultCapacity::Room VaultCapacity::room() const {
  constexpr std::int32_t hardlyAny = 5, few = 20;
  if (capacity - hardlyAny < used) return Room::none;
  return capacity - few < used ? Room::little : Room::plenty;
}

VaultCapacity vaultCapacity() {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  return {player.inventory.getRequiredSpaces(), getPlayerInventoryLimit(player)};
}

void showCapacity(const VaultCapacity& vault, Label& label, ProgressBar& bar,
                  const std::vector<Color>& colors) {
  label.setText(groupedNumber(vault.used) + " / " + groupedNumber(vault.capacity));
  bar.setValue(vault.capacity > 0 ? static_cast<float>(vault.used) / static_cast<float>(vault.capacity) : 0);
  bar.foreground()->setColor(colors.at(static_cast<std::size_t>(vault.room())));
}

void VaultStatusScript::describe(TypeBuilder<VaultStatusScript>& type) {
  type.base<Component>();
  type.fields<&VaultStatusScript::colors_>();
  type.needs<&VaultStatusScript::capacityLabel_, &VaultStatusScript::capacityBar_,
             &VaultStatusScript::vaultScaleTween_>();
}

void VaultStatusScript::expect(CollectedItem& item) {
  const auto expected = std::make_shared<InventoryEntity>(item.inventoryEntity());
  inFlight_.push_back(expected);
  UpdateCapacity();
  auto& animator = object().require<Animator>();
  animator.resetTrigger("Exiting");
  animator.setTrigger("Entering");
  item.TweenCompleted.subscribe(this, [this, expected](CollectedItem&) {
    std::erase(inFlight_, expected);
    lastCollection_ = engine().time();
    vaultScaleTween_->playFromStart();
    UpdateCapacity();
    if (const auto& data = AllData::Instance()) {
      AudioManager::PlaySound(data->menuData.SoundItemEntersVault, AudioManager::SoundContext::ANY);
    }
  });
}

void VaultStatusScript::OnFrame() {
  constexpr double timeToExit = 1;
  if (!inFlight_.empty() || lastCollection_ < 0 || engine().time() - lastCollection_ < timeToExit) return;
  lastCollection_ = -1;
  shown_ = 0;
  auto& animator = object().require<Animator>();
  animator.resetTrigger("Entering");
  animator.setTrigger("Exiting");
}

// What still flies is not counted yet. Of several gains the player has all at once, but they set out one
// after another: meanwhile the count only rises.
void VaultStatusScript::UpdateCapacity() {
  const auto& inventory = GameServerState::Instance().activePlayer->inventory;
  VaultCapacity vault = vaultCapacity();
  vault.used += inventory.calculateSpaceRequired(inFlight_, -1);
  if (!inFlight_.empty()) vault.used = std::max(vault.used, shown_);
  shown_ = vault.used;
  showCapacity(vault, *capacityLabel_, *capacityBar_, colors_);
}

}  // namespace quav
