#pragma once

#include <string_view>

#include "model/player/inventory_entity.h"

namespace quav {

class Layout;
class Template;

// Lists what an order pays: the picture of each item, and how many.
void showRewards(Layout& list, const Template& entry, const InventoryEntityList& rewards,
                 std::string_view before = "");

}  // namespace quav
