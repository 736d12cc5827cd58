#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/player/server_time.h"

namespace quav {

// Something that the player does: the one way in which the game changes.
class ServerCommand {
 public:
  virtual ~ServerCommand() = default;

  virtual std::int32_t commandType() const = 0;  // its number on the wire

  // --- what it is about, for the offers that are limited to some of that
  virtual std::vector<std::string> getTargetStrings() const { return {}; }  // purchases; "" for any
  virtual std::vector<std::int32_t> getTargetEntityIDs() const { return {}; }
  virtual std::int32_t getTargetIslandId() const { return -1; }

  ServerTime when;
};

}  // namespace quav
