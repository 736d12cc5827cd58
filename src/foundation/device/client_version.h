#pragma once

#include <cstdint>
#include <string>

namespace quav {

// Which build this is. The revision and the hash of its sources come with the content, in "settings/version";
// both the game's rules and the servers ask for them.
class ClientVersion {
 public:
  static std::int32_t Revision();
  static const std::string& Hash();

  static const std::string& GetClientVersionString();  // "1.0.0"
  static std::string GetClientBuild();                 // "1"
};

}  // namespace quav
