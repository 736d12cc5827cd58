#include "app/component_classes.h"

#include "app/gallery/gallery.h"
#include "foundation/foundation_types.h"

namespace quav {

void registerGameTypes(ComponentTypes& types) {
  registerFoundationTypes(types);
  registerGalleryTypes(types);
}

}  // namespace quav
