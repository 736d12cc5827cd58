#include "foundation/singletons/resource_cleanup.h"

#include "base/log.h"
#include "engine/assets/assets.h"

namespace quav {

void ResourceCleanup::touch() { Log::info("Resource Cleaner"); }

Routine<> ResourceCleanup::clean() {
  co_await seconds(15);
  Log::routineWarning("Cleanup Resources");
  engine().assets().releaseUnused();
}

}  // namespace quav
