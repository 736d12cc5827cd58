#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "model/player/entities/inventory_entity.h"

namespace quav {

class Layout;
class Template;

// So many of a catalogue entry, in a popup that lists some.
struct ListedItem {
  const EntityStatic* entity = nullptr;
  std::int64_t count = 0;
};
using ListedItems = std::vector<ListedItem>;

ListedItems listed(const InventoryEntityList& items);  // those without a definition are left out

// Adds an OrderRequirementEntry for each item, which cannot be dragged.
void fillWithItems(Layout& grid, const Template& entry, const ListedItems& items);

// The texts before and after "{ITEMS}", which may stand in a line of its own.
std::pair<std::string, std::string> splitAtItems(const std::string& text);

}  // namespace quav
