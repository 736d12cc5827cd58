#pragma once

#include "model/catalogue/db_ref.h"
#include "model/catalogue/entity_type.h"

namespace quav {

// One thing that a player owns: an instance of a catalogue entry, on one of the player's islands.
class Entity {
 public:
  Entity() = default;
  Entity(std::int32_t databaseId, std::int32_t instanceId) : instanceId(instanceId), staticData(databaseId) {}
  virtual ~Entity() = default;

  // Each class adds its keys after those of its base. The island is not among them: it holds the entity.
  virtual void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::int32_t getInstanceId() const { return instanceId; }  // unique within the player's save
  std::int32_t getIslandDatabaseID() const { return islandDatabaseId; }
  void internalSetIsland(std::int32_t islandId) { islandDatabaseId = islandId; }
  bool inLimbo() const;  // where everything lies that is in storage

  // --- what it is; content that was retired leaves the id, and nothing else
  const EntityStatic* getStaticData() const { return staticData.Object(); }
  EntityType getObjectType() const;  // INVALID without a definition
  std::int32_t getEntityDatabaseID() const { return staticData.Id(); }

  virtual std::int32_t getLevel() const { return 0; }
  virtual void setLevel(std::int32_t /*level*/) {}

 private:
  std::int32_t islandDatabaseId = 0;
  std::int32_t instanceId = 0;
  EntityStaticDbRef staticData;
};

}  // namespace quav
