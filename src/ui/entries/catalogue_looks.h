#pragma once

#include <string>
#include <string_view>

#include "foundation/content/object_ref.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class EntityStatic;
class Label;
class Layout;
class Renderer;
class SceneObject;
class SpriteWidget;
class Template;

// How menus show what the catalogue defines.

// Loads the picture and shows it, unless the widget has been given another one meanwhile.
void showPicture(SpriteWidget& widget, const SpriteRef& picture);
void showPicture(SpriteWidget& widget, const EntityStatic& entity);  // a monster by its egg
// Puts the entry's textures on those of the renderer's materials that have a place for them.
void ReplaceMaterialProperties(Renderer& renderer, const EntityStatic& entity);
// The entry's name in the player's language.
std::string nameOf(const EntityStatic& entity);
// All sprites from there down, as what cannot be had now; its texts stay readable. Twice needs to be undone
// twice.
void setDarkened(const SceneObject& object, bool darkened, float by = 0.3f);
void setDimmed(const SceneObject& object, bool dimmed);  // by half, and its texts too
std::string amountText(const InventoryEntity& item);     // "250 Coins"
// Lists what is paid for something: the picture of each item, and how many.
void showRewards(Layout& list, const Template& entry, const InventoryEntityList& rewards,
                 std::string_view before = "");
// The amount as the item is written, or in red when the player has not that many.
void showAffordable(Label& amount, const InventoryEntity& cost);

}  // namespace quav
