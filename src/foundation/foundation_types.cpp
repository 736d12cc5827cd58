#include "foundation/foundation_types.h"

#include "engine/scene/component_types.h"
#include "foundation/singletons/global_scripts.h"
#include "foundation/singletons/resource_cleanup.h"
#include "foundation/util/word_filter.h"

namespace quav {

void registerFoundationTypes(ComponentTypes& types) {
  types.add<GlobalScripts>();
  types.add<ResourceCleanup>();
  types.add<WordFilter>();
}

}  // namespace quav
