#include "model/rules/quests/quest_event.h"

#include "base/numbers.h"

namespace quav {

BoundType boundTypeOf(QuestEventName event) {
  switch (event) {
    case QuestEventName::COUNT:
    case QuestEventName::MONSTER_LEVEL:
    case QuestEventName::PLAYER_LEVEL:
    case QuestEventName::ORDER_PART:
    case QuestEventName::STRUCTURE_LEVEL:
    case QuestEventName::PLAYER_REACH_LEVEL:
    case QuestEventName::ENTITY_REACH_LEVEL:
      return BoundType::Number;
    case QuestEventName::CRAFT_ITEM:
    case QuestEventName::MONSTER_FEED_QUEST:
    case QuestEventName::MONSTER_FEED_ORDER:
    case QuestEventName::BOAT_FEED:
    case QuestEventName::OBSTACLE_REMOVE:
    case QuestEventName::FIND_HIDDEN_ITEM:
    case QuestEventName::MARKET_AD_SELL:
    case QuestEventName::IN_INVENTORY:
      return BoundType::EntityStatic;
    case QuestEventName::STRUCTURE_BUY:
    case QuestEventName::STRUCTURE_STATIC:
    case QuestEventName::STRUCTURE_BUY_DIAMONDS:
    case QuestEventName::STRUCTURE_OWNED:
      return BoundType::StructureStatic;
    case QuestEventName::MONSTER_HATCH:
    case QuestEventName::MONSTER_STATIC:
    case QuestEventName::MONSTER_ENTER_CAVE:
    case QuestEventName::CAVE_COLLECT_ITEM:
    case QuestEventName::TELEPORT_MONSTER_STATIC:
    case QuestEventName::MONSTER_BONUS_ASSIGNED:
      return BoundType::MonsterStatic;
    case QuestEventName::WORLDENTITY_STATIC:
      return BoundType::WorldEntityStatic;
    case QuestEventName::DECORATION_STATIC:
      return BoundType::DecorationStatic;
    case QuestEventName::ISLAND_STATIC:
    case QuestEventName::TELEPORT_ISLAND_STATIC:
      return BoundType::IslandStatic;
    case QuestEventName::QUEST_STATIC:
      return BoundType::QuestStatic;
    case QuestEventName::RECIPE_STATIC:
      return BoundType::RecipeStatic;
    case QuestEventName::HATCH_ELEMENT:
      return BoundType::MonsterGene;
    case QuestEventName::STARCHART_ACQUIRED:
    case QuestEventName::STARCHART_THROW:
      return BoundType::SpinnerBoardStatic;
    default:
      return BoundType::None;
  }
}

const char* nameOf(QuestEventName event) {
  static constexpr const char* names[] = {
      "INVALID",
      "CRAFT_ITEM",
      "STRUCTURE_BUY",
      "MONSTER_HATCH",
      "MONSTER_FEED_QUEST",
      "MONSTER_FEED_ORDER",
      "BOAT_FEED",
      "COUNT",
      "MONSTER_LEVEL",
      "PLAYER_LEVEL",
      "ORDER_PART",
      "OBSTACLE_REMOVE",
      "TUTORIAL_COMPLETE",
      "MONSTER_STATIC",
      "STRUCTURE_STATIC",
      "WORLDENTITY_STATIC",
      "ISLAND_STATIC",
      "QUEST_STATIC",
      "RECIPE_STATIC",
      "FIND_HIDDEN_ITEM",
      "MONSTER_ENTER_CAVE",
      "CAVE_COLLECT_ITEM",
      "STRUCTURE_LEVEL",
      "TELEPORT_MONSTER_STATIC",
      "TELEPORT_ISLAND_STATIC",
      "FRIEND_HELPED",
      "ENTITY_SELL",
      "MARKET_AD_CREATE",
      "MARKET_AD_SELL",
      "BOAT_ORDER_COMPLETE",
      "PLAYER_REACH_LEVEL",
      "ENTITY_REACH_LEVEL",
      "TELEPORT",
      "ENTITY_BUY",
      "DECORATION_STATIC",
      "VIEW_CREDITS",
      "MONSTER_RENAME",
      "USE_BULLETIN_BOARD",
      "VISIT_ISLAND",
      "VIEW_MODE",
      "IN_INVENTORY",
      "HATCH_ELEMENT",
      "OBSTACLE_REMOVE_REWARD",
      "STRUCTURE_BUY_DIAMONDS",
      "STRUCTURE_OWNED",
      "STARCHART_ACQUIRED",
      "MONSTER_BONUS_ASSIGNED",
      "CHROMATIC_RIFT",
      "USER_NAME",
      "STARCHART_THROW",
  };
  const auto number = static_cast<std::size_t>(event);
  return number < std::size(names) ? names[number] : "";
}

void QuestEvent::jsonKeys(JsonKeys& json) {
  json.key("e", eventName);
  numberTextKey(json, "v", value);
  json.key("c", count);
}

std::int64_t parseNumberText(const std::optional<std::string>& text) {
  if (!text) throw NullAccessError("a number is missing");
  return parseNumber<std::int64_t>(*text, NumberStyle::integer);
}

void numberTextKey(JsonKeys& json, NameView name, std::int64_t& number) {
  if (json.writing()) {
    json.writing()->add(name, std::to_string(number));
  } else {
    number = parseNumberText(json.reading()->getString(name));
  }
}

}  // namespace quav
