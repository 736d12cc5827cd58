#pragma once

#include <cstdint>

namespace quav {

// Something that a player has placed on an island. So far it knows what prices ask about.
class WorldEntity {
 public:
  explicit WorldEntity(std::int32_t databaseId, bool isSpecialAcquisition = false)
      : databaseId_(databaseId), isSpecialAcquisition_(isSpecialAcquisition) {}

  std::int32_t getEntityDatabaseID() const { return databaseId_; }
  bool isSpecialAcquisition() const { return isSpecialAcquisition_; }  // a gift, which makes the next one no dearer

 private:
  std::int32_t databaseId_;
  bool isSpecialAcquisition_;
};

}  // namespace quav
