#include "model/player/entities/crafting_queue.h"

#include <optional>

#include "base/log.h"
#include "base/numbers.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/ports/notification_port.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

// An offer that says nothing about time may leave its modifier at 0.
std::int32_t scaledTime(std::int32_t seconds, double modifier) {
  return truncateTo<std::int32_t>(seconds / (modifier == 0 ? 1.0 : modifier));
}

std::int64_t withoutNegative(std::int64_t millis) {
  return millis < 0 && getStaticDataVersion() >= dataSince::noNegativeTimes ? 0 : millis;
}

}  // namespace

void CraftingQueuedItem::jsonKeys(JsonKeys& json) {
  json.key("recipe", recipeId);
  json.key("total", totalTime);
  json.key("start", startTime);
}

void CraftingQueue::jsonKeys(JsonKeys& json) {
  json.key("start", startTime);
  json.key("slots", slotCount);
  json.key("rng", rng);
  json.key("queue", queuedItems);
  json.keyUnless("specialized", specializedData, {});
}

void CraftingQueue::internalAddSlotCount(std::int32_t count) { slotCount = wrappingAdd(slotCount, count); }

bool CraftingQueue::usesSeparateTimers() const {
  return isSeparateTimer && getStaticDataVersion() >= dataSince::separateTimers;
}

std::int64_t CraftingQueue::totalSeconds() const {
  std::int64_t total = 0;
  for (const CraftingQueuedItem& item : queuedItems) total += item.totalTime;
  return total;
}

// --- items

const CraftingQueuedItem& CraftingQueue::item(std::int32_t index) const {
  if (const CraftingQueuedItem* found = peek(index)) return *found;
  throw RangeError(fmt::format("a crafting queue of {} items has no item {}", queuedItems.size(), index));
}

const CraftingQueuedItem* CraftingQueue::peek(std::int32_t index) const {
  return index >= 0 && index < internalQueueCount() ? &queuedItems[index] : nullptr;
}

CraftingQueuedItem CraftingQueue::take(std::int32_t index) {
  const CraftingQueuedItem taken = item(index);
  if (!usesSeparateTimers()) startTime.addSeconds(taken.totalTime);
  queuedItems.erase(queuedItems.begin() + index);
  return taken;
}

CraftingQueuedItem CraftingQueue::pop() {
  if (!usesSeparateTimers()) return take(0);
  const ServerTime now = GameServerStateBase::Instance().getTime();
  const auto done = std::ranges::find_if(queuedItems, [&](const CraftingQueuedItem& item) {
    return item.startTime.elapsedSeconds(now) >= item.totalTime;
  });
  return take(done == queuedItems.end() ? 0 : static_cast<std::int32_t>(done - queuedItems.begin()));
}

CraftingQueuedItem CraftingQueue::pop(std::int32_t index) {
  return take(index < internalQueueCount() ? index : 0);
}

void CraftingQueue::internalCancelItem(std::int32_t index, ServerTime /*when*/) {
  item(index);
  queuedItems.erase(queuedItems.begin() + index);
}

// --- adding

void CraftingQueue::addQueue(std::int32_t recipeId, std::int32_t totalTime, ServerTime time) {
  const std::int64_t queuedSeconds = usesSeparateTimers() ? 0 : totalSeconds();
  if (queuedItems.empty() || queuedSeconds < startTime.elapsedSeconds(time)) {
    startTime = time;
    startTime.addTime(-queuedSeconds * millisPerSecond);
  }
  queuedItems.push_back({recipeId, totalTime, time});
}

void CraftingQueue::addQueue(std::int32_t recipeId, std::int32_t timeRequired, ServerTime time,
                             double timeModifier) {
  addQueue(recipeId, scaledTime(timeRequired, timeModifier), time);
}

void CraftingQueue::internalAddQueue(const RecipeStatic& recipe, ServerTime time, double timeModifier) {
  addQueue(recipe.getDatabaseID(), recipe.baseTime, time, timeModifier);
}

void CraftingQueue::internalAddQueueTotalTime(const RecipeStatic& recipe, ServerTime time,
                                              std::int32_t totalTime) {
  addQueue(recipe.getDatabaseID(), totalTime, time);
}

void CraftingQueue::internalAddCustom(const RecipeStatic& recipe, std::int32_t timeRequired, ServerTime time,
                                      double timeModifier) {
  addQueue(recipe.getDatabaseID(), timeRequired, time, timeModifier);
}

void CraftingQueue::internalAddCustom(std::int32_t timeRequired, ServerTime time, double timeModifier) {
  addQueue(timeRequired, timeRequired, time, timeModifier);
}

void CraftingQueue::internalModifyTotalTime(double timeModifier, bool itemsHaveRecipes) {
  for (CraftingQueuedItem& item : queuedItems) {
    if (!itemsHaveRecipes) {
      item.totalTime = scaledTime(item.recipeId, timeModifier);
    } else if (const RecipeStatic* recipe = findDefinition<RecipeStatic>(item.recipeId)) {
      item.totalTime = scaledTime(recipe->baseTime, timeModifier);
    }
  }
}

// --- time

std::int32_t CraftingQueue::totalSecondsForNextItem(std::int64_t elapsed) const {
  std::int64_t total = 0;
  for (const CraftingQueuedItem& item : queuedItems) {
    total += item.totalTime;
    if (elapsed < total * millisPerSecond) break;
  }
  return cut32(total);
}

std::int64_t CraftingQueue::remainingTimeForNextItem(std::int64_t elapsed) const {
  return withoutNegative(wrappingSubtract(totalSecondsForNextItem(elapsed) * millisPerSecond, elapsed));
}

std::int64_t CraftingQueue::remainingTimeAtIndex(std::int32_t index, std::int64_t elapsed) const {
  return withoutNegative(wrappingSubtract(item(index).totalTime * millisPerSecond, elapsed));
}

std::int64_t CraftingQueue::secondsSinceDone(std::int32_t index, ServerTime when) const {
  const CraftingQueuedItem& wanted = item(index);
  if (usesSeparateTimers()) return wanted.startTime.elapsedSeconds(when) - wanted.totalTime;
  std::int64_t seconds = startTime.elapsedSeconds(when);
  for (std::int32_t i = 0; i <= index; ++i) seconds -= queuedItems[i].totalTime;
  return seconds;
}

void CraftingQueue::internalSpeedup(std::int64_t millis) {
  startTime.addTime(wrappingSubtract(std::int64_t{0}, withoutNegative(millis)));
}

void CraftingQueue::internalSpeedup(std::int64_t millis, std::int32_t index) {
  item(index);
  queuedItems[index].startTime.addTime(wrappingSubtract(std::int64_t{0}, withoutNegative(millis)));
}

// --- notifications

namespace {

// What a structure will have ready for the player; none when that is nothing to tell about.
std::optional<std::int32_t> subjectOf(const Structure& structure, const RecipeStatic* recipe) {
  GameServerStateBase& game = GameServerStateBase::Instance();
  const std::int32_t kind = structure.staticData.Id();
  const auto isKind = [kind](const StructureStatic* one) { return one && one->getDatabaseID() == kind; };
  if (isKind(tuning().breedingGround) || isKind(tuning().hatchery)) {
    for (const InventoryEntityPtr& reward : recipe ? recipe->rewards : InventoryEntityList()) {
      const EntityStatic* definition = reward->entity;
      if (definition && definition->getType() == EntityType::MONSTER) return reward->getDatabaseID();
    }
    return {};
  }

  // A monster that is on its way is named by its original kind, or its own when it is one; the structure
  // keeps who it is.
  const auto original = [](const MonsterStatic* monster) { return monster ? monster->originalId() : 0; };
  const std::vector<std::int32_t>& kept = structure.craftingQueue.specializedData;
  if (isRift(structure) && kept.size() > 1) {
    return original(dynamic_cast<const MonsterStatic*>(findDefinition<EntityStatic>(kept[1])));
  }
  if ((isTeleporter(structure) || isCave(structure)) && kept.size() > 2) {
    const WorldEntityPtr traveller =
        game.activePlayer ? game.activePlayer->findItemInstance(kept[2]) : nullptr;
    const auto* monster = dynamic_cast<const Monster*>(traveller.get());
    return original(monster ? monster->getMonsterStatic() : nullptr);
  }
  return kind;
}

template <class Act>
void tell(const Structure& structure, const RecipeStatic* recipe, ServerTime due, const Act& act) {
  const std::optional<std::int32_t> subject = subjectOf(structure, recipe);
  if (!subject) return;
  try {
    act(WorkNotification{InventoryEntity(*subject, 1), recipe, &structure, due});
  } catch (const std::exception&) {
    Log::currentException("telling the device about a structure's work");  // which is done all the same
  }
}

}  // namespace

template <class Act>
void CraftingQueue::forEachNotification(const Structure& structure, std::int32_t index, Act act) const {
  if (!GameServerStateBase::isForFrontEnd || queuedItems.empty()) return;
  if (isSeparateTimer && !peek(index)) {
    for (std::int32_t i = 0; i < internalQueueCount(); ++i) forEachNotification(structure, i, act);
    return;
  }
  const CraftingQueuedItem& item = isSeparateTimer ? queuedItems[index] : queuedItems.back();
  // A whirlpool keeps its recipe apart, because its item has the required time in that place.
  const bool isApart = isWhirlPool(structure);
  const std::int32_t recipeId = !isApart ? item.recipeId : specializedData.empty() ? 0 : specializedData[0];
  ServerTime due = isSeparateTimer ? item.startTime : startTime;
  due.addTime((isSeparateTimer ? item.totalTime : totalSeconds()) * millisPerSecond);
  tell(structure, findDefinition<RecipeStatic>(recipeId), due, act);
}

void CraftingQueue::ScheduleNotificationAtIndex(const Structure& structure, ServerTime now,
                                                std::int32_t index) const {
  forEachNotification(structure, index, [now](const WorkNotification& notification) {
    if (now.elapsedSeconds(notification.due) >= 1) {
      NotificationPort::current().scheduleLocalNotification(notification);
    }
  });
}

void CraftingQueue::handleNotificationLogic(const RecipeStatic& recipe, ServerTime time, double timeModifier,
                                            const Structure& structure) const {
  if (!GameServerStateBase::isForFrontEnd || queuedItems.empty()) return;
  const bool isApart = usesSeparateTimers();
  const std::int64_t total = isApart ? queuedItems.back().totalTime : totalSeconds();
  const ServerTime start = isApart ? queuedItems.back().startTime : startTime;
  const std::int32_t seconds = scaledTime(cut32(total - start.elapsedSeconds(time)), timeModifier);
  if (seconds < 2) return;
  time.addSeconds(seconds);
  tell(structure, &recipe, time, [](const WorkNotification& notification) {
    NotificationPort::current().scheduleLocalNotification(notification);
  });
}

void CraftingQueue::CancelNotificationAtIndex(const Structure& structure, std::int32_t index) const {
  forEachNotification(structure, index, [](const WorkNotification& notification) {
    NotificationPort::current().cancelFutureLocalNotification(notification);
  });
}

}  // namespace quav
