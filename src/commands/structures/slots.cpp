#include "commands/structures/slots.h"

#include <cmath>

#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/levels.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"

namespace quav {

// --- GameStructureAddSlot

ValidationCode GameStructureAddSlot::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (!structure) return ValidationCode::INCORRECT_OBJECT_TYPE;
  if (structure->craftingQueue.slotCount >= structure->getStructureStatic()->maxSlotCount)
    return ValidationCode::INSUFFICIENT_LEVEL;
  return canPay(player, cost(player));
}

InventoryEntityList GameStructureAddSlot::cost(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  const XPTable* prices = tuning().queueSlotCost;
  if (!structure || !prices) return {};
  const double slot = structure->getStructureStatic()->level * 0.23 + structure->craftingQueue.slotCount;
  return {std::make_shared<InventoryEntity>(DiamondsID(),
                                            truncateTo<std::int32_t>(std::floor(prices->tableDouble(slot))))};
}

void GameStructureAddSlot::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> structure = requireStructure(player, instanceId);
  const InventoryEntityList price = cost(player);
  player.addPiggybank(CommandXPEnum::STRUCTURE_ADD_SLOT, cut32(sellValue(price)));
  player.removeItems(PlayerState::InventoryType::Default, price);
  structure->craftingQueue.internalAddSlotCount(1);
  metrics.add("cost", price);
  metrics.add("structure", structure.get());
}

// --- GameHatcherySyncSlots

ValidationCode GameHatcherySyncSlots::checkValidity(PlayerState& player) {
  const std::shared_ptr<Structure> structure = findStructure(player, instanceId);
  if (!structure) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const std::int32_t slots = structure->craftingQueue.slotCount;
  const bool canGrow = slots < getCorrectSlotCount(slots, player.info.level) &&
                       slots < structure->getStructureStatic()->maxSlotCount;
  return canGrow ? ValidationCode::SUCCESS : ValidationCode::INSUFFICIENT_LEVEL;
}

void GameHatcherySyncSlots::internalProcess(PlayerState& player, MetricsData& metrics) {
  const std::shared_ptr<Structure> structure = requireStructure(player, instanceId);
  std::int32_t& slots = structure->craftingQueue.slotCount;
  slots = getCorrectSlotCount(slots, player.info.level);
  metrics.add("new slot count", std::int64_t{slots});
  metrics.add("structure", structure.get());
}

}  // namespace quav
