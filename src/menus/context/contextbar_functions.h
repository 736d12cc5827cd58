#pragma once

#include <cstdint>
#include <string_view>

namespace quav {

class UIGameEntity;

// What the buttons of the context bar do. Each of their definitions names an action, which works on whatever
// is in focus; without a fitting focus it does nothing. Or it names a menu, to open about what is selected.
void runContextAction(std::string_view name);

UIGameEntity* SelectedEntity();  // on the island that is shown; none unless something is

// Takes the player to where that entry can be bought, on an island that becomes theirs if need be, and shows
// it in the shop.
void BuyMonster(std::int32_t islandId, std::int32_t entityId);

}  // namespace quav
