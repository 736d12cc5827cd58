#include "commands/gift_command.h"

#include "model/player/player_state.h"
#include "model/rules/placement.h"
#include "model/rules/quests/arrival_events.h"
#include "model/rules/quests/quest_event.h"

namespace quav {

void GiftCommand::kindKeys(JsonKeys& json) {
  ServerLocationCommand::kindKeys(json);
  if (json.reading()) json.key("island", islandId);  // items come to none, which is 0 here
}

ValidationCode GiftCommand::checkSpot(const PlayerState& player, const EntityStatic& entry) const {
  return canPlaceItem(player, &entry, islandId, gridId, x, y, flip);
}

void GiftCommand::place(PlayerState& player, const WorldEntityPtr& entity) {
  entity->internalSetPosition(islandId, gridId, x, y, flip);
  player.addInstanceItem(entity);
  placed = entity;
  triggerEvent(player, ownedStructureEvents(player, *entity->staticData));
}

}  // namespace quav
