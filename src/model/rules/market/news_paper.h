#pragma once

#include <vector>

#include "model/rules/market/player_market.h"

namespace quav {

enum class ListingStatus : int { AVAILABLE, VIEWED, SOLD };

// What somebody else offers.
struct PaperListing {
  void jsonKeys(JsonKeys& json) {
    json.key("owner", owner);
    json.key("item", listing);
  }

  MarketListing listing;
  MarketOwner owner;
  ListingStatus status = ListingStatus::AVAILABLE;  // as this player has seen it; not saved
};

// Offers of other players, to be browsed.
class NewsPaper {
 public:
  NewsPaper() = default;
  // `removeInvalids` drops what the catalogue does not know, where the form in question allows it.
  NewsPaper(int dataFormat, const JsonObject& json, bool removeInvalids = false);
  // Older clients read a list of objects, later ones a column for each field.
  JsonObject toJson(int clientVersion, bool removeInvalids = false) const;

  std::vector<PaperListing> ads;
};

}  // namespace quav
