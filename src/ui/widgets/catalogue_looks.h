#pragma once

#include <string>

#include "foundation/content/object_ref.h"

namespace quav {

class EntityStatic;
class SpriteWidget;

// How menus show what the catalogue defines.

// Loads the picture and shows it, unless the widget has been given another one meanwhile.
void showPicture(SpriteWidget& widget, const SpriteRef& picture);
// The entry's name in the player's language.
std::string nameOf(const EntityStatic& entity);

}  // namespace quav
