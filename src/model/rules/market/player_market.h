#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <tuple>

#include "model/player/server_time.h"

namespace quav {

// Something offered in a market slot. Also what a friend is asked to bring for an order of the airship: its
// slot is then the order's id, and its price the XP that the order pays.
struct MarketListing {
  void jsonKeys(JsonKeys& json) {
    json.key("slot", marketSlot);
    json.key("item", itemId);
    json.key("count", count);
    json.key("price", price);
    json.key("advertise", advertise);
  }
  bool isKnown() const;  // whether the catalogue has the item
  // Whether it is the same offer, advertised or not.
  bool isSameAs(const MarketListing& other) const {
    return std::tie(marketSlot, itemId, count, price) ==
           std::tie(other.marketSlot, other.itemId, other.count, other.price);
  }
  friend bool operator==(const MarketListing&, const MarketListing&) = default;

  std::int32_t marketSlot = 0;
  std::int32_t itemId = 0;
  std::int32_t count = 0;
  std::int32_t price = 0;  // of all together
  std::int32_t advertise = 0;
};

struct MarketOwner {
  void jsonKeys(JsonKeys& json) {
    json.key("user", user);
    json.key("name", playerName);
  }

  std::string user;
  std::string playerName;
};

// Who bought a listing, or who helped with an order.
struct MarketSoldData {
  void jsonKeys(JsonKeys& json);
  void empty() { playerName.clear(), facebook.reset(); }

  std::string playerName;
  std::int32_t slot = 0;
  std::optional<std::string> facebook;
};

using MarketListings = std::map<std::int32_t, MarketListing>;
using MarketSales = std::map<std::int32_t, MarketSoldData>;

// A player's stall: what is offered and sold, and the orders for which friends are asked for help. Nothing is
// sold that was not offered, and nobody helps where nobody asked: records of that kind are dropped on reading
// and on writing.
class PlayerMarket {
 public:
  explicit PlayerMarket(std::int32_t size = 0) : size(size), owner(MarketOwner()) {}
  // What is sold may stand in an object of its own. `removeInvalids` drops what the catalogue does not know.
  PlayerMarket(int dataFormat, const JsonObject& json, bool removeInvalids = false)
      : PlayerMarket(dataFormat, json, json, removeInvalids) {}
  PlayerMarket(int dataFormat, const JsonObject& json, const JsonObject& jsonSold,
               bool removeInvalids = false);
  JsonObject toJson(bool removeInvalids = false);
  void cacheJson(JsonObjectBuilder& json, bool removeInvalids = false);
  void cacheJsonSold(JsonObjectBuilder& json) const;
  void cleanup();

  bool isSold(std::int32_t slot) const { return soldItems.contains(slot); }
  bool isAssisted(std::int32_t orderId) const {
    return boatAssists.contains(orderId) && boatRequests.contains(orderId);
  }
  bool hasSoldItems() const { return !soldItems.empty(); }

  std::int32_t size = 0;  // slots
  std::optional<MarketOwner> owner;
  ServerTime lastModified;  // when a price last changed
  MarketListings listings;  // by slot
  MarketSales soldItems;
  MarketListings boatRequests;  // by order
  MarketSales boatAssists;
};

}  // namespace quav
