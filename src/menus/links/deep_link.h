#pragma once

#include <map>
#include <optional>
#include <string>

namespace quav {

// A link that leads to a place in the game, such as vyk://game/island?islandid=3&tab=monster. The same works
// below the web page https://link.quav.example.
struct DeepLink {
  static std::optional<DeepLink> parse(const std::string& address);  // none for any other address

  std::string action;                       // the last part of the path
  std::map<std::string, std::string> keys;  // as they stand there
};

}  // namespace quav
