#include "island/structures/ui_breeding_ground.h"

#include <array>

#include "client/game_server_state.h"
#include "commands/breeding/breeding.h"
#include "commands/crafting/queueing.h"
#include "engine/scene/template.h"
#include "island/grid/grid.h"
#include "island/structures/item_result_slot.h"
#include "island/structures/ui_hatchery.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/entities/structure.h"
#include "model/ports/interface_port.h"
#include "model/rules/recipes.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"
#include "ui/actions/player_action.h"

namespace quav {
namespace {

// Eggs that the catalogue has lost stay, in case it has them again, until their place is wanted.
void makeRoom(const UIHatchery& hatchery) {
  for (std::int32_t i = hatchery.structure()->craftingQueue.internalQueueCount() - 1; i >= 0; --i) {
    if (hasFreeSlot(*hatchery.structure())) return;
    if (!hatchery.queued(i)) act<GameCraftQueueCancel>({.showsError = false}, hatchery.InstanceId(), i);
  }
}

bool isMonster(const EntityStatic* entry) { return entry && entry->getType() == EntityType::MONSTER; }

}  // namespace

void UIBreedingGround::DisplayMenu() {
  if (structure() && structure()->craftingQueue.internalQueueCount() == 0) UIStructure::DisplayMenu();
}

void UIBreedingGround::UpdateResultSlotContent() {
  const EntityStatic* egg = finished(0);
  const bool isWaiting = !egg && queued(0) && !isGrowing();
  const BreedResults pair = isWaiting ? resultsBreedCollect(*structure()) : BreedResults();
  const std::array shown{egg, pair.monster1, pair.monster2};
  for (std::size_t i = 0; i < std::min(shown.size(), resultSlots().size()); ++i) {
    ItemResultSlot& slot = *resultSlots()[i];
    if (slot.Entity() == shown[i]) continue;
    if (!shown[i]) {
      slot.Clear();
      continue;
    }
    slot.SetEntity(*shown[i], 0);
  }
}

void UIBreedingGround::CollectQueueIndex(std::int32_t index) {
  if (GameServerState::Instance().isVisiting() || !isMonster(finished(index)))
    return UIStructure::CollectQueueIndex(index);
  if (!HasMenu()) grid->DeselectEntity();
  if (!findMonsterRecipe(finished(index)->getDatabaseID())) {
    if (act<GameCraftQueueCancel>({}, InstanceId(), index)) collected(index, {});
    return void(InterfacePort::current().DisplayNotification("NOTIFICATION_EGG_LOST"));
  }
  for (UIHatchery* hatchery : grid->all<UIHatchery>()) {
    makeRoom(*hatchery);
    const ActionOptions quietly{.showsError = false, .showsGains = false};
    if (!act<GameBreederCollect>(quietly, InstanceId(), hatchery->InstanceId())) continue;
    collected(index, {});
    hatchery->Tick();
    return hatchery->FocusOnStructure();
  }
  InterfacePort::current().DisplayNotification("NOTIFICATION_NURSERY_FULL");
  playErrorSound();
}

}  // namespace quav
