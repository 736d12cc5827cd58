#pragma once

#include "model/catalogue/db_ref.h"
#include "model/catalogue/entities/entity_type.h"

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

  bool inLimbo() const;  // where everything lies that is in storage

  EntityType getObjectType() const;  // INVALID without a definition

  virtual std::int32_t getLevel() const { return 0; }
  virtual void setLevel(std::int32_t /*level*/) {}

  std::int32_t islandDatabaseId = 0;
  std::int32_t instanceId = 0;   // unique within the player's save
  EntityStaticDbRef staticData;  // content that was retired leaves the id, and nothing else
};

}  // namespace quav
