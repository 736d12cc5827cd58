#include "menus/airship/reward_labels.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entity_static.h"
#include "ui/widgets/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void showRewards(Layout& list, const Template& entry, const InventoryEntityList& rewards,
                 std::string_view before) {
  for (const InventoryEntityPtr& reward : rewards) {
    const EntityStatic* item = reward->entity;
    if (!item) continue;
    const SceneObject& row = entry.copy(list.scene(), &list.object());
    showPicture(*row.getInChildren<SpriteWidget>(), item->IconRef);
    Label& amount = *row.getInChildren<Label>();
    amount.setText(std::string(before) + std::to_string(reward->count));
    ApplyProperties(item->fontProperties, amount);
  }
  list.reposition();
}

}  // namespace quav
