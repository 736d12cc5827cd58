#include "ui/popups/listed_items.h"

#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "ui/entries/order_requirement_entry.h"

namespace quav {

ListedItems listed(const InventoryEntityList& items) {
  ListedItems listed;
  for (const auto& item : items) {
    if (const EntityStatic* entity = item->entity.Object()) listed.push_back({entity, item->count});
  }
  return listed;
}

void fillWithItems(Layout& grid, const Template& entry, const ListedItems& items) {
  for (const ListedItem& item : items) {
    auto& row = entry.copy(grid.scene(), &grid.object()).require<OrderRequirementEntry>();
    row.Init(*item.entity, item.count, items.size() > 1);
    if (Collider* collider = row.itemSprite->object().get<Collider>()) collider->setEnabled(false);
  }
  grid.reposition();
}

std::pair<std::string, std::string> splitAtItems(const std::string& text) {
  constexpr std::string_view mark = "{ITEMS}";
  const auto at = text.find(mark);
  if (at == text.npos) return {text, {}};
  std::string before = text.substr(0, at), after = text.substr(at + mark.size());
  before.erase(before.find_last_not_of("\r\n") + 1);
  after.erase(0, after.find_first_not_of("\r\n"));
  return {before, after};
}

}  // namespace quav
