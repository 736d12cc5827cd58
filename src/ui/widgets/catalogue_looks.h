#pragma once

#include <string>

#include "foundation/content/object_ref.h"

namespace quav {

class EntityStatic;
class InventoryEntity;
class Renderer;
class SceneObject;
class SpriteWidget;

// How menus show what the catalogue defines.

// Loads the picture and shows it, unless the widget has been given another one meanwhile.
void showPicture(SpriteWidget& widget, const SpriteRef& picture);
void showPicture(SpriteWidget& widget, const EntityStatic& entity);  // a monster by its egg
// Puts the entry's textures on those of the renderer's materials that have a place for them.
void ReplaceMaterialProperties(Renderer& renderer, const EntityStatic& entity);
// The entry's name in the player's language.
std::string nameOf(const EntityStatic& entity);
// All widgets from there down, as what cannot be had now. Twice needs to be undone twice.
void setDarkened(const SceneObject& object, bool darkened);
std::string amountText(const InventoryEntity& item);  // "250 Coins"

}  // namespace quav
