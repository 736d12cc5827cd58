#include "model/rules/quests/arrival_events.h"

#include "model/catalogue/entities/monster_static.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/versions.h"

namespace quav {

QuestEventBatch arrivalEvents(const EntityStatic& entry, std::int32_t islandId) {
  const std::int32_t id = entry.getDatabaseID();
  switch (entry.getType()) {
    case EntityType::MONSTER:
      return {{QuestEventName::MONSTER_HATCH, id}, {QuestEventName::ISLAND_STATIC, islandId}};
    case EntityType::STRUCTURE:
      return {{QuestEventName::STRUCTURE_BUY, id}, {QuestEventName::ISLAND_STATIC, islandId}};
    case EntityType::DECORATION:
      return {{QuestEventName::ENTITY_BUY, 0},
              {QuestEventName::DECORATION_STATIC, id},
              {QuestEventName::ISLAND_STATIC, islandId}};
    default:
      return {};
  }
}

QuestEventBatch hatchEvents(const EntityStatic& monster, std::int32_t islandId) {
  QuestEventBatch events = arrivalEvents(monster, islandId);
  if (const auto* definition = dynamic_cast<const MonsterStatic*>(&monster)) {
    for (const MonsterGeneDbRef& gene : definition->genes)
      events.emplace_back(QuestEventName::HATCH_ELEMENT, gene.Id());
  }
  return events;
}

QuestEventBatch ownedStructureEvents(const PlayerState& player, const EntityStatic& entry) {
  if (entry.getType() != EntityType::STRUCTURE || getStaticDataVersion() < dataSince::ownedStructures)
    return {};
  return {{QuestEventName::STRUCTURE_OWNED, entry.getDatabaseID()},
          {QuestEventName::COUNT, countEntities(player, entry)}};
}

}  // namespace quav
