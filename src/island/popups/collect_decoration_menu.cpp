#include "island/popups/collect_decoration_menu.h"

#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void CollectDecorationMenu::describe(TypeBuilder<CollectDecorationMenu>& type) {
  type.base<MenuScript>();
  type.needs<&CollectDecorationMenu::picture_>();
  type.operation("Place", &CollectDecorationMenu::Place);
  type.operation("Store", &CollectDecorationMenu::Store);
}

void CollectDecorationMenu::Init(const EntityStatic& decoration) {
  ScaleToScreen();
  MenuScript::Init();
  showPicture(*picture_, decoration.IconRef);
}

void CollectDecorationMenu::Submit(bool place) {
  if (isClosing()) return;
  CloseMenu();
  ConfirmationSubmitted(place);
}

void CollectDecorationMenu::Pop() {
  MenuScript::Pop();
  TransitionComplete();
}

}  // namespace quav
