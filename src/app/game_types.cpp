#include "app/game_types.h"

#include "app/gallery/gallery.h"
#include "engine/assets/assets.h"
#include "foundation/foundation_types.h"
#include "model/catalogue/all_data.h"
#include "views/view_types.h"

namespace quav {

void registerGameTypes(Assets& assets) {
  ComponentTypes& types = assets.componentTypes();
  registerFoundationTypes(types);
  registerGalleryTypes(types);
  registerViewTypes(types);
  registerViewKinds(assets.kinds());
  registerCatalogueKinds(assets.kinds());
}

}  // namespace quav
