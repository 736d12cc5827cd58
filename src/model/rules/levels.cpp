#include "model/rules/levels.h"

#include <algorithm>

#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {

std::int32_t getPlayerLevel() {
  const auto& shown = GameServerStateBase::Instance().uiPlayer;
  return shown ? shown->info.level : 1;
}

std::int32_t xpToLevel(const PlayerState& player) {
  const XPTable* table = tuning().xpTable;
  return table ? table->tableInt(player.info.level) : 0;
}

namespace {

template <class Condition>
std::int32_t hatcherySlots(std::int32_t currentSlotCount, std::int32_t playerLevel, Condition isWanted) {
  const XPTable* slotsByLevel = tuning().hatcherySlots;
  if (!slotsByLevel) return currentSlotCount;
  const StructureStatic* hatchery = tuning().hatchery;  // none while the catalogue lacks it
  for (std::int32_t level = std::min(playerLevel, tuning().maxPlayerLevel); level >= 1; --level) {
    const std::int32_t slots = slotsByLevel->tableInt(level);
    if (isWanted(slots)) return hatchery ? std::min(slots, hatchery->maxSlotCount) : slots;
  }
  return currentSlotCount;
}

}  // namespace

std::int32_t newHatcherySlotCount(std::int32_t currentSlotCount, std::int32_t playerLevel) {
  return hatcherySlots(currentSlotCount, playerLevel, [=](auto slots) { return slots > currentSlotCount; });
}

std::int32_t getCorrectSlotCount(std::int32_t currentSlotCount, std::int32_t playerLevel) {
  return hatcherySlots(currentSlotCount, playerLevel, [=](auto slots) { return slots >= currentSlotCount; });
}

}  // namespace quav
