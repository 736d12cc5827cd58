#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <variant>
#include <vector>

#include "json/json_builders.h"

namespace quav {

class Entity;
class EntityStatic;
class Friend;
class InventoryEntity;
class Mail;
class Quest;
struct TeleportResults;
enum class ValidationCode : std::int32_t;

// What a command may tell about itself. Pointers are good only during the call, and may be none.
using MetricsValue =
    std::variant<const Entity*, const TeleportResults*, const Quest*, const EntityStatic*,
                 const InventoryEntity*, const Friend*, const Mail*, std::int64_t, double, bool,
                 std::string_view, JsonObject, JsonArray, ValidationCode,
                 std::span<const std::shared_ptr<InventoryEntity>>, std::span<const std::shared_ptr<Friend>>>;

// Takes note of what commands do. The client keeps nothing of it; a server derives its own.
class MetricsData {
 public:
  virtual ~MetricsData() = default;
  virtual void add(std::string_view /*field*/, const MetricsValue& /*value*/) {}
  virtual void setPlayerLevelAfter(std::int32_t /*level*/) {}
  virtual JsonObject construct(JsonObjectBuilder /*playerData*/) const { return {}; }  // all of it
};

}  // namespace quav
