#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>

#include "base/containers.h"
#include "json/json_object.h"

namespace quav {

class ServerCommand;

// Which class runs the commands of which number.
class CommandRegistry {
 public:
  // Throws when another one has that number already: saves and servers know a command by it alone.
  template <class T>
  void add() {
    addNew(makers_, "commands", T::commandCode, [] { return std::make_shared<T>(); });
  }
  bool knows(std::int32_t number) const { return makers_.contains(number); }
  // None for a number that nobody has, and for a command that cannot be read.
  std::shared_ptr<ServerCommand> create(const JsonObject& json) const;

 private:
  std::map<std::int32_t, std::function<std::shared_ptr<ServerCommand>()>> makers_;
};

}  // namespace quav
