#pragma once

#include <cstdint>

#include "model/json_keys.h"

namespace quav {

// How many monsters may be favourites, and what that is worth.
class FavoriteMonsterStaticState {
 public:
  // A catalogue that says nothing at all about favourites has these values; single absent keys read as 0.
  std::int32_t maxPlayerFavorites = 1;  // that the player picks
  std::int32_t maxRandomFavorites = 3;  // that are picked at random
  std::int32_t lockoutTimer = 86400;    // in seconds

  // Of the rewards of orders that favourites complete.
  float goldMultiplier() const { return static_cast<float>(internalGoldMultiplier) / 100; }
  float xpMultiplier() const { return static_cast<float>(internalXpMultiplier) / 100; }

  void jsonKeys(JsonKeys& json) {
    json.key("maxPlayerFavorites", maxPlayerFavorites);
    json.key("maxRandomFavorites", maxRandomFavorites);
    json.key("favoriteLockout", lockoutTimer);
    json.key("goldMultiplier", internalGoldMultiplier);
    json.key("xpMultiplier", internalXpMultiplier);
  }

 private:
  std::int32_t internalGoldMultiplier = 150;  // in hundredths
  std::int32_t internalXpMultiplier = 150;
};

}  // namespace quav
