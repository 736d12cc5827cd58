#pragma once

#include <memory>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/scene/template.h"
#include "foundation/content/object_ref.h"

namespace quav {

// The menus that come with the content: {"menuTemplates": ["menus/menu_hotel", ...]}. Each is opened by its
// template's name.
class MenuTemplateList : public Asset {
 public:
  static void describe(TypeBuilder<MenuTemplateList>& type);

  std::vector<std::shared_ptr<Template>> menuTemplates;
};
using MenuTemplateListRef = ObjectRef<MenuTemplateList>;

}  // namespace quav
