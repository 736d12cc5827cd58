#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/scene/routine.h"
#include "model/game/validation_code.h"

namespace quav {

class MenuScript;
class NewsPaper;
struct PaperListing;

// From one menu of the market to the next, which takes its place and is about the same view.
MenuScript* followWith(MenuScript& menu, std::string_view nextMenu);

// For `ActionOptions`: says that there is no room for something.
bool tellsFullVault(ValidationCode code);

// To the stall where that is. Back from there it goes to those who sell what is sought, or to the newspaper.
void visitSeller(MenuScript& menu, const PaperListing& offer,
                 const std::vector<std::int32_t>& soughtItems = {});

// A paper is good for a while; until then the last one is read again. None when nobody sends one.
Routine<std::shared_ptr<NewsPaper>> latestPaper();
void showSellersOf(std::vector<std::int32_t> items);
std::vector<PaperListing*> offersTo(NewsPaper& paper);  // that this player can buy

}  // namespace quav
