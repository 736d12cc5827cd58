#include "model/player/entities/structure.h"

#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/limited_collection_timer.h"
#include "model/rules/roles.h"
#include "model/rules/work_results.h"

namespace quav {

Structure::Structure(std::int32_t databaseId, std::int32_t instanceId, std::int32_t seed)
    : WorldEntity(databaseId, instanceId) {
  craftingQueue.useSeed(seed);
  if (const StructureStatic* definition = getStructureStatic()) {
    craftingQueue.slotCount = definition->baseSlotCount;
  }
  craftingQueue.isSeparateTimer = isSeparateTimer();
}

void Structure::jsonKeys(JsonKeys& json) {
  WorldEntity::jsonKeys(json);
  if (json.writing() && timestamp.isValid()) json.key("timestamp", timestamp);
  if (json.writing() || json.reading()->containsKey("craft")) {
    json.key("craft", craftingQueue);
  } else if (const StructureStatic* definition = getStructureStatic()) {
    craftingQueue.slotCount = definition->baseSlotCount;
  }
  json.key("level", level, 1);
  craftingQueue.isSeparateTimer = isSeparateTimer();
}

const StructureStatic* Structure::getStructureStatic() const {
  return dynamic_cast<const StructureStatic*>(staticData.Object());
}

bool Structure::isSeparateTimer() const {
  const EntityStatic* definition = staticData;
  return definition && definition->isSeparateTimer;
}

void Structure::internalQueueRecipe(const RecipeStatic& recipe, ServerTime time, double timeModifier) {
  const StructureStatic* definition = getStructureStatic();
  if (const XPTable* speed = definition ? definition->levelSpeed.Object() : nullptr) {
    timeModifier *= speed->tableValue(level);
  }
  craftingQueue.internalAddQueue(recipe, time, timeModifier);
  craftingQueue.ScheduleNotificationAtIndex(*this, time, craftingQueue.internalQueueCount() - 1);
}

void Structure::internalQueueRecipe(const RecipeStatic& recipe, ServerTime time, std::int32_t recipeTime) {
  const StructureStatic* definition = getStructureStatic();
  if (const XPTable* speed = definition ? definition->levelSpeed.Object() : nullptr) {
    const double value = speed->tableValue(level);
    recipeTime = value == 0 ? 0 : truncateTo<std::int32_t>(recipeTime / value);
  }
  craftingQueue.internalAddQueueTotalTime(recipe, time, recipeTime);
  craftingQueue.ScheduleNotificationAtIndex(*this, time, craftingQueue.internalQueueCount() - 1);
}

void Structure::reset(PlayerState& player, ServerTime time) {
  if (isCrystalSpawner(*this)) resultsCrystalSpawner(*this, player, time);
  craftingQueue.CancelNotifications(*this);
  craftingQueue.startTime = time;
  craftingQueue.internalClearQueue();
  if (const StructureStatic* definition = getStructureStatic()) {
    craftingQueue.updateMinimumSlots(definition->baseSlotCount);
    craftingQueue.updateMaximumSlots(definition->maxSlotCount);
  }
  craftingQueue.isSeparateTimer = isSeparateTimer();
}

}  // namespace quav
