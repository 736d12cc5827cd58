#include "model/rules/market/player_market.h"

#include "base/containers.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/game_server_state_base.h"

namespace quav {
namespace {

// --- both kinds of records stand in arrays of arrays, each with its key first

template <class Record, class Read>
std::map<std::int32_t, Record> readMap(const JsonArray& array, Read read) {
  std::map<std::int32_t, Record> records;
  for (const JsonArray& fields : array.arrays()) {
    addNew(records, "records of a market", fields.getInt(0), read(fields));
  }
  return records;
}

MarketListings readListings(const JsonArray& array) {
  return readMap<MarketListing>(array, [](const JsonArray& fields) {
    return MarketListing{fields.getInt(0), fields.getInt(1), fields.getInt(2), fields.getInt(3),
                         fields.size() > 4 ? fields.getInt(4) : 0};
  });
}

MarketSales readSales(const JsonArray& array) {
  return readMap<MarketSoldData>(array, [](const JsonArray& fields) {
    const std::string facebook = fields.getString(3).value_or("");
    return MarketSoldData{fields.getString(1).value_or(""), fields.getInt(2),
                          facebook.empty() ? std::optional<std::string>() : facebook};
  });
}

JsonArrayBuilder writeListings(const MarketListings& listings, bool removeInvalids) {
  JsonArrayBuilder array;
  for (const auto& [key, listing] : listings) {
    if (removeInvalids && !listing.isKnown()) continue;
    array.add(JsonArrayBuilder()
                  .add(key)
                  .add(listing.itemId)
                  .add(listing.count)
                  .add(listing.price)
                  .add(listing.advertise));
  }
  return array;
}

JsonArrayBuilder writeSales(const MarketSales& sales) {
  JsonArrayBuilder array;
  for (const auto& [key, sale] : sales) {
    array.add(
        JsonArrayBuilder().add(key).add(sale.playerName).add(sale.slot).add(sale.facebook.value_or("")));
  }
  return array;
}

}  // namespace

bool MarketListing::isKnown() const {
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  return catalogue && catalogue->itemList().contains(itemId);
}

void MarketSoldData::jsonKeys(JsonKeys& json) {
  json.key("name", playerName);
  json.key("level", slot);
  if (json.writing()) {
    if (facebook) json.writing()->add("fb", *facebook);
  } else {
    facebook = json.reading()->getString("fb");
  }
}

PlayerMarket::PlayerMarket(int dataFormat, const JsonObject& json, const JsonObject& jsonSold,
                           bool removeInvalids)
    : size(json.getInt("size")),
      lastModified("modified", json),
      listings(readListings(json.getJsonArray("items"))),
      soldItems(readSales(jsonSold.getJsonArray("sales"))),
      boatRequests(readListings(json.getJsonArray("boatRequests"))),
      boatAssists(readSales(jsonSold.getJsonArray("boatAssists"))) {
  if (json.containsKey("owner"))
    owner = *createFromJson<MarketOwner>(dataFormat, json.getJsonObject("owner"));
  if (removeInvalids) {
    std::erase_if(listings, [&](const auto& entry) {
      if (entry.second.isKnown()) return false;
      boatRequests.erase(entry.first);  // under the same number, as the server does it
      return true;
    });
  }
  cleanup();
}

void PlayerMarket::cleanup() {
  std::erase_if(soldItems, [&](const auto& entry) { return !listings.contains(entry.first); });
  std::erase_if(boatAssists, [&](const auto& entry) { return !boatRequests.contains(entry.first); });
}

JsonObject PlayerMarket::toJson(bool removeInvalids) {
  JsonObjectBuilder json;
  cacheJson(json, removeInvalids);
  cacheJsonSold(json);
  return json.build();
}

void PlayerMarket::cacheJson(JsonObjectBuilder& json, bool removeInvalids) {
  cleanup();
  if (owner) json.add("owner", recordBuilder(*owner));
  json.add("size", size);
  json.add("items", writeListings(listings, removeInvalids));
  json.add("boatRequests", writeListings(boatRequests, removeInvalids));
  lastModified.SaveToJson("modified", json);
}

void PlayerMarket::cacheJsonSold(JsonObjectBuilder& json) const {
  json.add("sales", writeSales(soldItems)).add("boatAssists", writeSales(boatAssists));
}

}  // namespace quav
