#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "model/player/server_time.h"
#include "model/rng.h"

namespace quav {

class RecipeStatic;
class Structure;

struct CraftingQueuedItem {
  void jsonKeys(JsonKeys& json);

  std::int32_t recipeId = 0;
  std::int32_t totalTime = 0;  // in seconds
  ServerTime startTime;        // when it was queued
};

// What a structure is working on. Its items run one after another from the queue's start, or, in some
// structures, side by side, each from its own start.
class CraftingQueue {
 public:
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  // --- the queue itself
  void internalAddSlotCount(std::int32_t count);
  void updateMinimumSlots(std::int32_t minimum) { slotCount = std::max(slotCount, minimum); }
  void updateMaximumSlots(std::int32_t maximum) { slotCount = std::min(slotCount, maximum); }
  void useSeed(std::int32_t seed) { rng = RNG::create(seed); }

  // --- items; an index outside the queue throws where nothing else is said
  const std::vector<CraftingQueuedItem>& internalQueuedItems() const { return queuedItems; }
  std::int32_t internalQueueCount() const { return static_cast<std::int32_t>(queuedItems.size()); }
  ServerTime getStartTimeAtIndex(std::int32_t index) const { return item(index).startTime; }
  std::int32_t getTotalSecondsAtIndex(std::int32_t index) const { return item(index).totalTime; }
  const CraftingQueuedItem* peek(std::int32_t index = 0) const;  // none outside the queue
  CraftingQueuedItem pop();                                      // the first that is done, or else the first
  CraftingQueuedItem pop(std::int32_t index);                    // the first when there are fewer
  void internalCancelItem(std::int32_t index, ServerTime when);
  void internalClearQueue() { queuedItems.clear(); }

  // --- adding; times are in seconds, and are divided by the modifier
  void addQueue(std::int32_t recipeId, std::int32_t totalTime, ServerTime time);
  void addQueue(std::int32_t recipeId, std::int32_t timeRequired, ServerTime time, double timeModifier);
  void internalAddQueue(const RecipeStatic& recipe, ServerTime time, double timeModifier);
  void internalAddQueueTotalTime(const RecipeStatic& recipe, ServerTime time, std::int32_t totalTime);
  void internalAddCustom(const RecipeStatic& recipe, std::int32_t timeRequired, ServerTime time,
                         double timeModifier);
  // Without a recipe: the item keeps the required time in place of the recipe's id, so that it can be scaled
  // again.
  void internalAddCustom(std::int32_t timeRequired, ServerTime time, double timeModifier);
  // Scales every item anew, from its recipe's time or, in a whirlpool, from the required time that it keeps.
  void internalModifyTotalTime(double timeModifier, bool itemsHaveRecipes = true);

  // --- time; all in milliseconds, and `elapsed` counts from the queue's or the item's start
  std::int32_t totalSecondsForNextItem(std::int64_t elapsed) const;
  std::int64_t remainingTimeForNextItem(std::int64_t elapsed) const;
  std::int64_t remainingTimeAtIndex(std::int32_t index, std::int64_t elapsed) const;
  // Of one item, in whole seconds; negative while it is worked on.
  std::int64_t secondsSinceDone(std::int32_t index, ServerTime when) const;
  bool usesSeparateTimers() const;
  void internalSpeedup(std::int64_t millis);
  void internalSpeedup(std::int64_t millis, std::int32_t index);

  // --- what the device tells the player when work is done. An item of its own only where each has its timer;
  // there, an index outside the queue means every item. Nothing happens while commands are replayed.
  void ScheduleNotificationAtIndex(const Structure& structure, ServerTime now, std::int32_t index) const;
  // For the last item, of that recipe; what is left of its time is divided by the modifier.
  void handleNotificationLogic(const RecipeStatic& recipe, ServerTime time, double timeModifier,
                               const Structure& structure) const;
  void CancelNotificationAtIndex(const Structure& structure, std::int32_t index) const;
  void CancelNotifications(const Structure& structure) const { CancelNotificationAtIndex(structure, -1); }

  ServerTime startTime;
  std::int32_t slotCount = 0;
  // Numbers whose meaning belongs to the kind of structure; most keep none.
  std::vector<std::int32_t> specializedData;
  RNG rng;
  bool isSeparateTimer = false;  // not saved: the structure sets it

 private:
  template <class Act>
  void forEachNotification(const Structure& structure, std::int32_t index, Act act) const;
  std::int64_t totalSeconds() const;
  const CraftingQueuedItem& item(std::int32_t index) const;
  CraftingQueuedItem take(std::int32_t index);

  std::vector<CraftingQueuedItem> queuedItems;
};

}  // namespace quav
