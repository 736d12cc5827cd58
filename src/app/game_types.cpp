#include "app/game_types.h"

#include "app/gallery/gallery.h"
#include "client/client_types.h"
#include "engine/assets/assets.h"
#include "foundation/foundation_types.h"
#include "island/island_types.h"
#include "localization/localization_source.h"
#include "localization/localizers.h"
#include "media/media_types.h"
#include "menus/menu_types.h"
#include "model/catalogue/all_data.h"
#include "tutorials/tutorial_types.h"
#include "ui/widgets/widget_types.h"
#ifdef QUAV_DEVELOPER_TOOLS
#include "tools/developer/developer_types.h"
#endif

namespace quav {

void registerGameTypes(Assets& assets) {
  ComponentTypes& types = assets.componentTypes();
  registerFoundationTypes(types);
  registerClientTypes(types);
  registerLocalizationTypes(types);
  registerGalleryTypes(types);
  registerMenuTypes(types);
  registerTutorialTypes(types);
  registerMediaTypes(types);
  registerWidgetTypes(types);
  registerIslandTypes(types);
#ifdef QUAV_DEVELOPER_TOOLS
  registerDeveloperTypes(types);
#endif
  registerLocalizationKinds(assets.kinds());
  registerMenuKinds(assets.kinds());
  registerTutorialKinds(assets.kinds());
  registerMediaKinds(assets.kinds());
  registerCatalogueKinds(assets.kinds());
}

}  // namespace quav
