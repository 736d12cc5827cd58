#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace quav {

// A line of the developer view. A tap does something, and the view tells what that gives.
struct DeveloperRow {
  std::string text;
  std::function<std::string()> act;
};

// Those pages that are about the game, each with what the text in the search field leaves of it.
std::vector<DeveloperRow> listOffers(std::string_view filter);  // and whether they hold for this player now
std::vector<DeveloperRow> listRifts(std::string_view filter);   // and how long they are still open
std::vector<DeveloperRow> listCheats(std::string_view filter);  // "mango 5" gives five of them
std::vector<DeveloperRow> listTests(std::string_view filter);   // a thing shows it in the shop

}  // namespace quav
