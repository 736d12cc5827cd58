#pragma once

#include <vector>

#include "model/catalogue/entities/monster_island_data_static.h"
#include "model/catalogue/entities/monster_static.h"

namespace quav {

// A monster, and what is particular to it on each island where it can live.
class MonsterDataContainer : public DatabaseIDHolder {
 public:
  struct IslandEntry {
    IslandStaticDbRef island;
    MonsterIslandDataStatic data;
  };

  std::int32_t getDatabaseID() const override { return MonsterInfo ? MonsterInfo->getDatabaseID() : 0; }
  void setDatabaseID(std::int32_t id) override {
    if (MonsterInfo) MonsterInfo->setDatabaseID(id);
  }

  std::shared_ptr<MonsterStatic> MonsterInfo;
  std::vector<IslandEntry> IslandData;
};

}  // namespace quav
