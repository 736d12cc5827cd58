#include "ui/core/menu_template_list.h"

namespace quav {

void MenuTemplateList::describe(TypeBuilder<MenuTemplateList>& type) {
  type.base<Asset>();
  type.fields<&MenuTemplateList::menuTemplates>();
}

}  // namespace quav
