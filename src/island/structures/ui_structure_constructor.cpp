#include "island/structures/ui_structure_constructor.h"

#include "engine/scene/template.h"
#include "model/player/entities/structure.h"

namespace quav {

void UIStructureConstructor::describe(TypeBuilder<UIStructureConstructor>& type) {
  type.base<UIStructure>();
  type.fields<&UIStructureConstructor::constructorType>();
}

void UIStructureConstructor::DisplayMenu() {
  openMenu(structure()->isSeparateTimer() ? "menu_constructor_farm" : "menu_constructor_factory");
}

}  // namespace quav
