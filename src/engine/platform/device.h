#pragma once

#include <cstdint>
#include <string>

namespace quav {

// The facts about this device and build, as the system tells them. A test may set others.
struct Device {
  static Device ofThisSystem();

  std::string id;  // stays the same, and tells nobody which machine it is
  std::string advertisingId{};
  std::string type = "android";  // goes to the servers, which know no other
  std::string name, model, vendor;
  std::string system, release;
  std::string locale;  // "en_GB", or "en" alone
  int processors = 1;
  std::int64_t memoryMegabytes = 0;

  std::string appVersion = "1.0.0";
  int appBuild = 1;
};

}  // namespace quav
