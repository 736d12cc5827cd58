#include "ui/widgets/catalogue_looks.h"

#include "engine/scene/scene_object.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/content/obj_load_request.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entity_static.h"

namespace quav {
namespace {

// What a widget will show. Rows are used again, and a picture that was asked for earlier may come later.
struct WantedPicture : Component {
  std::string guid;
};

}  // namespace

void showPicture(SpriteWidget& widget, const SpriteRef& picture) {
  auto& wanted = widget.object().getOrAdd<WantedPicture>();
  wanted.guid = picture.guid;
  if (picture.isNull()) return widget.setSprite(nullptr);
  const auto show = [&widget, &wanted](const ObjectRef<Sprite>& loaded,
                                       const std::shared_ptr<Sprite>& sprite) {
    if (wanted.guid == loaded.guid) widget.setSprite(sprite);
  };
  GlobalLookupManager::Instance()->LoadObjectAsync<Sprite>(picture)->ManagedWait(&widget, show);
}

std::string nameOf(const EntityStatic& entity) { return Localize_Get(entity.entityName); }

}  // namespace quav
