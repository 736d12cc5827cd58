#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/collections/database_id_holder.h"
#include "foundation/collections/runtime_data_lookup.h"
#include "foundation/content/object_ref.h"
#include "model/catalogue/achievement_static.h"
#include "model/player/entities/event_timer.h"
#include "model/player/entities/inventory_entity.h"
#include "model/rules/quests/quest_goal.h"

namespace quav {

enum class QuestGenericDataType : std::int32_t {
  TYPE_NONE,
  TYPE_UNIQUE,  // the values that a quest has collected are saved with it
};

// What a quest, an order or an achievement asks for and pays. Those of the catalogue never change; orders and
// daily quests are made up for one player, have negative ids and travel with the quest.
class QuestStatic : public Asset, public DatabaseIDHolder {
 public:
  static constexpr std::int32_t PROP_NONE = 0;
  static constexpr std::int32_t PROP_INITIAL = 1;      // every new player has it
  static constexpr std::int32_t PROP_VISIBLE = 2;      // shown; one that is not is collected by itself
  static constexpr std::int32_t PROP_DISABLED = 4;     // hears of no events
  static constexpr std::int32_t PROP_PASSTHROUGH = 8;  // what advanced it also counts for those that follow

  static std::shared_ptr<QuestStatic> Create() { return std::make_shared<QuestStatic>(); }
  static std::shared_ptr<QuestStatic> Create(int dataFormat, const JsonObject& json);
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }
  static void describe(TypeBuilder<QuestStatic>& type);

  // Finds the quests that follow. A table must be complete first, since quests name later ones. Throws when
  // the JSON did not say which they are.
  void initNext(const RuntimeDataLookup<QuestStatic>& quests);

  std::int32_t getDatabaseID() const override { return databaseId; }
  void setDatabaseID(std::int32_t id) override { databaseId = id; }
  const std::string& Title() const { return title.empty() ? name() : title; }
  bool hasProperty(std::int32_t bits) const { return (properties & bits) == bits; }
  std::string ToString() const;

  std::int32_t databaseId = 0;
  std::string title;  // localization keys, or the texts themselves
  std::string description;
  std::int64_t startTime = 0;  // seconds from the quest's creation until it can be done
  std::int64_t endTime = 0;    // and for how many seconds then; 0 for ever
  EventTimer activeTime;
  std::int32_t properties = PROP_VISIBLE;
  QuestGenericDataType genericDataType = QuestGenericDataType::TYPE_NONE;
  std::int32_t minVersion = 1;  // the lowest static-data version that can do it; the catalogue finds it out
  std::int32_t sortPriority = 9999;
  bool isObsolete = false;  // no longer handed out
  QuestGoal goals{};
  InventoryEntityList rewards;
  std::vector<const QuestStatic*> next;  // offered when it is collected; none for each that does not exist

  SpriteRef IconRef;
  std::vector<AchievementStatic> achievementData;  // what platforms call it

 private:
  std::optional<std::vector<std::int32_t>> nextIds_;
};

}  // namespace quav
