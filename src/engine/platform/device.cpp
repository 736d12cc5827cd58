#include "engine/platform/device.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "engine/assets/hash128.h"

namespace quav {
namespace {

std::string firstLine(const char* path, std::string otherwise) {
  std::string line;
  std::ifstream file(path);
  return std::getline(file, line) && !line.empty() ? line : otherwise;
}

std::string systemLocale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(name);
    if (!value || !*value) continue;
    const std::string text = value;
    const std::string plain = text.substr(0, text.find_first_of(".@"));
    return plain == "C" || plain == "POSIX" ? "en" : plain;
  }
  return "en";
}

}  // namespace

Device Device::ofThisSystem() {
  utsname system{};
  uname(&system);
  Device device;
  device.name = system.nodename;
  device.system = system.sysname;
  device.release = system.release;
  device.id = Hash128::of("quav device " + firstLine("/etc/machine-id", device.name)).text();
  device.model = firstLine("/sys/class/dmi/id/product_name", system.machine);
  device.vendor = firstLine("/sys/class/dmi/id/sys_vendor", "unknown");
  device.locale = systemLocale();
  device.processors = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
  device.memoryMegabytes = std::int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE) / (1 << 20);
  return device;
}

}  // namespace quav
