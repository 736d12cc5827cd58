#include <fmt/format.h>

#include "base/log.h"
#include "tools/content_builder/content_build.h"

int main(int count, char** arguments) {
  if (count < 3 || count > 4) {
    fmt::print(stderr, "usage: {} SOURCES TARGET [MANIFEST]\nMakes the bundles that the game loads.\n",
               arguments[0]);
    return 2;
  }
  try {
    return quav::buildContent(arguments[1], arguments[2], count > 3 ? arguments[3] : "Local") ? 0 : 1;
  } catch (...) {
    quav::Log::currentException("the content was not built");
    return 1;
  }
}
