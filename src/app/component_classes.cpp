#include "app/component_classes.h"

#include "app/gallery/gallery.h"
#include "engine/assets/assets.h"
#include "foundation/foundation_types.h"
#include "views/view_types.h"

namespace quav {

void registerGameTypes(Assets& assets) {
  ComponentTypes& types = assets.componentTypes();
  registerFoundationTypes(types);
  registerGalleryTypes(types);
  registerViewTypes(types);
  registerViewKinds(assets.kinds());
}

}  // namespace quav
