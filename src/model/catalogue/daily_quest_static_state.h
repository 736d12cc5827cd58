#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/catalogue/db_ref.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

// What the client must know about daily quests; the server makes them.
class DailyQuestStaticState {
 public:
  std::int32_t dailyUnlockLevel = 4;
  std::int32_t minItemLevel = 2;
  std::int32_t maxDailyQuests = 5;
  std::int32_t coinFilterWeight = 5;
  std::int32_t costDiamondThreshold = 25;
  // What another quest instead of one costs. Nothing in a catalogue without daily quests.
  InventoryEntityList replacementRequirements;
  // The quest events that goals can count, by number, and the text that describes each, if it has one.
  std::vector<std::int32_t> events = {1, 28};  // CRAFT_ITEM, MARKET_AD_SELL
  std::vector<std::string> descriptions = {"CRAFT_ITEM_QUEST_OBJECTIVE_DESCRIPTION",
                                           "MARKET_AD_SELL_QUEST_OBJECTIVE_DESCRIPTION"};
  std::vector<EntityStaticDbRef> excludedItems;
  std::string dailyQuestTitle = "DAILY_GOAL";  // of quests without one

  void jsonKeys(JsonKeys& json);
};

}  // namespace quav
