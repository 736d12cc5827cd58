#include "model/rules/market/news_paper.h"
#include "model/rules/versions.h"

namespace quav {

NewsPaper::NewsPaper(int dataFormat, const JsonObject& json, bool removeInvalids) {
  if (json.containsKey("ads")) {
    ads = fromJson<std::vector<PaperListing>>(json.get("ads"), dataFormat);
    if (removeInvalids) std::erase_if(ads, [](const PaperListing& ad) { return !ad.listing.isKnown(); });
    return;
  }
  const JsonArray users = json.getJsonArray("users"), names = json.getJsonArray("names"),
                  slots = json.getJsonArray("slots"), items = json.getJsonArray("items"),
                  counts = json.getJsonArray("counts"), prices = json.getJsonArray("prices");
  for (std::int32_t i = 0, count = users.size(); i < count; ++i) {
    ads.push_back({{slots.getInt(i), items.getInt(i), counts.getInt(i), prices.getInt(i), 0},
                   {users.getString(i).value_or(""), names.getString(i).value_or("")}});
  }
}

JsonObject NewsPaper::toJson(int clientVersion, bool removeInvalids) const {
  JsonObjectBuilder json;
  if (clientVersion < clientSince::newspaperColumns) {
    return json.add("ads", asJson(ads)).build();
  }
  JsonArrayBuilder users, names, slots, items, counts, prices;
  for (const PaperListing& ad : ads) {
    if (removeInvalids && !ad.listing.isKnown()) continue;
    users.add(ad.owner.user);
    names.add(ad.owner.playerName);
    slots.add(ad.listing.marketSlot);
    items.add(ad.listing.itemId);
    counts.add(ad.listing.count);
    prices.add(ad.listing.price);
  }
  json.add("users", users).add("names", names).add("slots", slots);
  return json.add("items", items).add("counts", counts).add("prices", prices).build();
}

}  // namespace quav
