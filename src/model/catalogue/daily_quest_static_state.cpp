#include "model/catalogue/daily_quest_static_state.h"

namespace quav {

void DailyQuestStaticState::jsonKeys(JsonKeys& json) {
  json.key("daily_unlock_level", dailyUnlockLevel, dailyUnlockLevel);
  json.key("min_item_level", minItemLevel, minItemLevel);
  json.key("max_daily_quests", maxDailyQuests, maxDailyQuests);
  json.key("coin_filter_weight", coinFilterWeight, coinFilterWeight);
  json.key("cost_diamond_threshold", costDiamondThreshold, costDiamondThreshold);
  json.key("replacement_requirement", replacementRequirements, {std::make_shared<InventoryEntity>(4, 1000)});
  json.key("events", events, events);
  json.key("descriptions", descriptions, descriptions);
  json.key("excluded_items", excludedItems, {});
  if (json.reading()) json.key("daily_quest_title", dailyQuestTitle, dailyQuestTitle);
}

}  // namespace quav
