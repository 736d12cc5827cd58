#include "menus/hatching/hatchery_menu_script.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "island/structures/ui_hatchery.h"
#include "localization/vyk_localization.h"
#include "menus/hatching/blade_entry_crafting.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// Whoever does not know that an egg has to be sent over looks for it here.
bool hasEggInGrove(const Structure& hatchery) {
  const EntityStatic* grove = tuning().breedingGround.Object();
  if (!grove) return false;
  const auto groves =
      findEntities(*GameServerState::Instance().activePlayer, *grove, hatchery.islandDatabaseId);
  return std::ranges::any_of(groves, [](const WorldEntityPtr& one) {
    const auto structure = std::dynamic_pointer_cast<Structure>(one);
    return structure && structure->craftingQueue.internalQueueCount() > 0;
  });
}

}  // namespace

void HatcheryMenuScript::describe(TypeBuilder<HatcheryMenuScript>& type) {
  type.base<MenuStructureScript>();
  type.needs<&HatcheryMenuScript::grid_, &HatcheryMenuScript::noEggLabel_,
             &HatcheryMenuScript::entryTemplate_>();
}

UIHatchery& HatcheryMenuScript::hatchery() const { return target->require<UIHatchery>(); }

void HatcheryMenuScript::Init() {
  MenuStructureScript::Init();
  ScaleToScreen();
  PopulateEggs();
}

void HatcheryMenuScript::PopulateEggs() {
  entries.clear();
  const CraftingQueue& queue = hatchery().structure()->craftingQueue;
  for (std::int32_t i = 0; i < queue.internalQueueCount(); ++i) {
    const auto* monster = dynamic_cast<const MonsterStatic*>(hatchery().queued(i));
    if (!monster) continue;
    auto& entry = entryTemplate_->copy(scene(), &grid_->object()).require<BladeEntryCrafting>();
    entry.Init(i, monster->Egg, remainingSeconds(i), queue.getTotalSecondsAtIndex(i));
    entry.OnEntryClicked.subscribe(this, &HatcheryMenuScript::OnEntryClicked);
    entries[i] = entry;
  }
  noEggLabel_->object().setActive(entries.empty());
  noEggLabel_->setText(Localize_Get(hasEggInGrove(*hatchery().structure()) ? "LABEL_HATCHERY_EGG_IN_GROVE"
                                                                           : "LABEL_HATCHERY_EMPTY"));
  grid_->reposition();
}

std::int64_t HatcheryMenuScript::remainingSeconds(std::int32_t index) const {
  const CraftingQueue& queue = hatchery().structure()->craftingQueue;
  return -queue.secondsSinceDone(index, GameServerState::Instance().getTime());
}

void HatcheryMenuScript::OnFrame() {
  if (!target || isClosing()) return;
  const std::int32_t count = hatchery().structure()->craftingQueue.internalQueueCount();
  for (const auto& [index, entry] : entries) {
    if (entry && index < count) entry->UpdateTime(remainingSeconds(index));
  }
}

void HatcheryMenuScript::OnEntryClicked(std::int32_t index) {
  if (!target || isClosing()) return;
  remainingSeconds(index) < 1 ? hatchery().CollectAtIndex(index) : hatchery().ShowSpeedUpAtIndex(index);
}

}  // namespace quav
