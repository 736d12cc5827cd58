#include "ui/entries/catalogue_looks.h"

#include <optional>

#include "engine/graphics/renderers/renderer.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/content/alpha_sprite_loader.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_static.h"
#include "ui/widgets/small_widgets.h"

namespace quav {
namespace {

// Rows are used again, and a picture that was asked for earlier may come later.
struct ShownPicture : Component {
  AlphaSpriteLoader loader;
  std::optional<SpriteRef> asked;  // for last
};

}  // namespace

void showPicture(SpriteWidget& widget, const SpriteRef& picture) {
  // Until the picture has come the widget keeps what its template gave it, but not the picture of something
  // else. With none it would be a plain rectangle, with an empty one it can't be seen.
  auto& shown = widget.object().getOrAdd<ShownPicture>();
  const bool isOther = shown.asked.value_or(picture) != picture;
  shown.asked = picture;
  if ((isOther || !widget.sprite()) && !picture.isNull()) widget.setSprite(std::make_shared<Sprite>());
  const auto show = [&widget, isNone = picture.isNull()](const AlphaSprite& loaded) {
    if (loaded || isNone) widget.setSprite(loaded.sprite);
  };
  shown.loader.load(&widget, picture, show);
}

void showPicture(SpriteWidget& widget, const EntityStatic& entity) {
  const auto* monster = dynamic_cast<const MonsterStatic*>(&entity);
  const bool hasEgg = monster && monster->Egg;
  showPicture(widget, hasEgg ? SpriteRef() : entity.IconRef);
  if (hasEgg) widget.setSprite(monster->Egg);
}

void ReplaceMaterialProperties(Renderer& renderer, const EntityStatic& entity) {
  if (entity.shaderTextures.empty()) return;
  for (const auto& material : renderer.ownMaterials()) {
    for (const NamedTexture& texture : entity.shaderTextures) {
      if (material && material->has(texture.name)) material->set(texture.name, texture.texture);
    }
  }
}

std::string nameOf(const EntityStatic& entity) { return Localize_Get(entity.entityName); }

void setDarkened(const SceneObject& object, bool darkened, float by) {
  const float change = darkened ? -by : by;
  for (SpriteWidget* sprite : object.allInChildren<SpriteWidget>(Inactive::include)) {
    sprite->setColor(sprite->color() + Color{change, change, change, 0});
  }
}

void setDimmed(const SceneObject& object, bool dimmed) {
  constexpr float by = 0.5f;
  setDarkened(object, dimmed, by);
  const float change = dimmed ? -by : by;
  for (Label* label : object.allInChildren<Label>(Inactive::include))
    label->setColor(label->color() + Color{change, change, change, 0});
}

std::string amountText(const InventoryEntity& item) {
  const EntityStatic* entry = item.entity;
  return std::to_string(item.count) + " " + (entry ? nameOf(*entry) : "");
}

void showRewards(Layout& list, const Template& entry, const InventoryEntityList& rewards,
                 std::string_view before) {
  for (const InventoryEntityPtr& reward : rewards) {
    const EntityStatic* item = reward->entity;
    if (!item) continue;
    const SceneObject& row = entry.copy(list.scene(), &list.object());
    showPicture(*row.getInChildren<SpriteWidget>(Inactive::include), item->IconRef);
    Label& amount = *row.getInChildren<Label>(Inactive::include);
    amount.setText(std::string(before) + std::to_string(reward->count));
    ApplyProperties(item->fontProperties, amount);
  }
  list.reposition();
}

void showAffordable(Label& amount, const InventoryEntity& cost) {
  ApplyProperties(cost.entity->fontProperties, amount);
  if (cost.entity->getCount() >= cost.count) return;
  TextLook look = amount.look();
  look.gradient = false;
  amount.setLook(look);
  amount.setColor({1, 0.55f, 0.5f, 1});
}

}  // namespace quav
