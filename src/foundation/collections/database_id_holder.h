#pragma once

#include <cstdint>

namespace quav {

// Whatever the catalogue knows by a number.
class DatabaseIDHolder {
 public:
  virtual ~DatabaseIDHolder() = default;
  virtual std::int32_t getDatabaseID() const = 0;
  virtual void setDatabaseID(std::int32_t id) = 0;
};

}  // namespace quav
