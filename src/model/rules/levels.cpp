#include "model/rules/levels.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/structure_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {

std::int32_t getPlayerLevel() {
  const auto& shown = GameServerState::Instance().uiPlayer;
  return shown ? shown->getLevel() : 1;
}

std::int32_t xpToLevel(const PlayerState& player) {
  const XPTable* table = tuning().getXpTable();
  return table ? table->tableInt(player.getLevel()) : 0;
}

std::int32_t newHatcherySlotCount(std::int32_t currentSlotCount, std::int32_t playerLevel) {
  const XPTable* slotsByLevel = tuning().getHatcherySlots();
  const StructureStatic* hatchery = tuning().getHatchery();
  if (!slotsByLevel || !hatchery) return currentSlotCount;
  for (std::int32_t level = std::min(playerLevel, tuning().maxPlayerLevel); level >= 1; --level) {
    const std::int32_t slots = slotsByLevel->tableInt(level);
    if (slots > currentSlotCount) return std::min(slots, hatchery->maxSlotCount);
  }
  return currentSlotCount;
}

}  // namespace quav
