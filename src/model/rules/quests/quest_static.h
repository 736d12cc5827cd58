#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/collections/database_id_holder.h"
#include "foundation/collections/runtime_data_lookup.h"
#include "foundation/content/object_ref.h"
#include "model/json_keys.h"
#include "model/player/inventory_entity.h"

namespace quav {

// What a quest or an achievement asks for and pays. So far it knows what the catalogue needs; all else stays in the
// JSON that it was read from, and is written back from there.
class QuestStatic : public Asset, public DatabaseIDHolder {
 public:
  static constexpr std::int32_t PROP_INITIAL = 1;      // every new player has it
  static constexpr std::int32_t PROP_VISIBLE = 2;
  static constexpr std::int32_t PROP_DISABLED = 4;     // a later version's
  static constexpr std::int32_t PROP_PASSTHROUGH = 8;

  static std::shared_ptr<QuestStatic> Create(int dataFormat, const JsonObject& json);
  JsonObject toJson() const;
  static void describe(TypeBuilder<QuestStatic>& type);

  // Finds the quests that follow. A table must be complete first, since quests name later ones.
  void initNext(const RuntimeDataLookup<QuestStatic>& quests);

  std::int32_t getDatabaseID() const override { return databaseId; }
  void setDatabaseID(std::int32_t id) override { databaseId = id; }
  bool hasProperty(std::int32_t bits) const { return (properties & bits) == bits; }

  // The catalogue entries that decide from which version on the quest can be done: those that the goals at the top
  // ask for. 0 stands for a goal that names none.
  const std::vector<std::int32_t>& goalEntries() const { return goalEntries_; }

  std::int32_t databaseId = 0;
  std::int32_t properties = PROP_VISIBLE;
  std::int32_t minVersion = 1;  // the lowest static-data version that can do it; the catalogue finds it out
  InventoryEntityList rewards;
  std::vector<const QuestStatic*> next;  // none for each that does not exist

  SpriteRef IconRef;

 private:
  JsonObject json_;
  std::vector<std::int32_t> goalEntries_;
};

}  // namespace quav
