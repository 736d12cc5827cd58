#include "model/catalogue/player_state_static.h"

#include <algorithm>

#include "base/containers.h"
#include "base/enum_names.h"
#include "base/numbers.h"
#include "base/text.h"

namespace quav {

// --- how its own records stand in JSON

// One flat row of numbers: the retired quest, how many others follow, and these; then the next one.
template <>
struct JsonForm<std::vector<ObsoleteQuestMap>> {
  static std::vector<ObsoleteQuestMap> read(const Value& stored, int) {
    std::vector<ObsoleteQuestMap> list;
    const JsonArray row(stored);
    for (std::int32_t i = 0, size = row.size(); i < size;) {
      ObsoleteQuestMap& quest = list.emplace_back();
      quest.obsolete = row.getInt(i++);
      for (std::int32_t count = row.getInt(i++); count > 0; --count)
        quest.autoCompleteNew.push_back(row.getInt(i++));
    }
    return list;
  }
  static Value write(const std::vector<ObsoleteQuestMap>& list) {
    JsonArrayBuilder row;
    for (const ObsoleteQuestMap& quest : list) {
      row.add(quest.obsolete).add(static_cast<std::int32_t>(quest.autoCompleteNew.size()));
      for (const std::int32_t id : quest.autoCompleteNew) row.add(id);
    }
    return row;
  }
};

// One flat row of numbers: island, hotel, bed table, and so on.
template <>
struct JsonForm<std::vector<HotelInfo>> {
  static std::vector<HotelInfo> read(const Value& stored, int) {
    std::vector<HotelInfo> list;
    const JsonArray row(stored);
    for (std::int32_t i = 0, size = row.size(); i + 3 <= size; i += 3) {
      list.push_back({IslandStaticDbRef(row.getInt(i)), EntityStaticDbRef(row.getInt(i + 1)),
                      XPTableDbRef(row.getInt(i + 2))});
    }
    return list;
  }
  static Value write(const std::vector<HotelInfo>& list) {
    JsonArrayBuilder row;
    for (const HotelInfo& hotel : list)
      row.add(hotel.island.Id()).add(hotel.hotel.Id()).add(hotel.bedTable.Id());
    return row;
  }
};

// An object with a table for each kind of command, by name or number.
template <>
struct JsonForm<OrderedMap<CommandXPEnum, XPTableDbRef>> {
  static CommandXPEnum kindOf(const std::string& key) {
    if (const auto named = valueNamed<CommandXPEnum>(toUpper(key))) return *named;
    const std::int32_t kind = readNumber<std::int32_t>(key).value_or(-1);
    if (kind < 0 || kind >= std::ssize(enumNames(CommandXPEnum())))
      throw NotFoundError("no such kind of command: " + key);
    return static_cast<CommandXPEnum>(kind);
  }
  static OrderedMap<CommandXPEnum, XPTableDbRef> read(const Value& stored, int) {
    OrderedMap<CommandXPEnum, XPTableDbRef> tables;
    const JsonObject object(stored);
    for (const std::string& key : object.keySet()) tables[kindOf(key)] = XPTableDbRef(object.getInt(key));
    return tables;
  }
  static Value write(const OrderedMap<CommandXPEnum, XPTableDbRef>& tables) {
    JsonObjectBuilder object;
    for (const auto& [kind, table] : tables) object.add(nameOf(kind), table.Id());
    return object;
  }
};

// --- the record

void PlayerStateStatic::jsonKeys(JsonKeys& json) {
  json.key("gold", coins);
  json.key("diamond", diamonds);
  json.key("adCoin", adcoins, diamonds);
  json.key("xp", xp);
  json.key("upgrade", structureUpgrade);
  json.key("destroy", structureDestroy);

  json.key("cave", cave);
  json.key("rift", rift, {});
  json.key("teleporter", teleporter, EntityStaticDbRef(353));
  json.key("whirlPool", whirlPool);
  json.key("wishingWell", wishingWell, EntityStaticDbRef(3379));
  json.key("costumeTrunk", costumeTrunk, StructureStaticDbRef(3345));
  json.key("deconstructor", deconstructor, EntityStaticDbRef(3548));
  json.key("castle", castle);
  json.key("castleBeds", castleBeds);
  json.key("vault", vault);
  json.key("vaultLimit", vaultLimit);
  json.key("boat", boat);
  json.key("market", market, EntityStaticDbRef(427));
  json.key("hatchery", hatchery);
  json.key("hatcherySlots", hatcherySlots, {});
  json.key("breedingGround", breedingGround);
  json.key("crystalSpawner", crystalSpawner);

  json.key("xpTable", xpTable);
  json.key("monsterCoins", monsterCoinsTable, XPTableDbRef(645));
  json.key("diamondItemPrice", diamondItemTable);
  json.key("structureUpgrade_levelCounts", structureUpgrade_levelCounts, XPTableDbRef(645));
  json.key("structureUpgrade_valueCounts", structureUpgrade_valueCounts, XPTableDbRef(645));
  json.key("structureUpgrade_levelCost", structureUpgrade_levelCost, XPTableDbRef(645));
  json.key("queueSlotCost", queueSlotCost);

  json.key("coreIsland", coreIsland);
  json.key("limboIsland", limboIsland);
  json.key("zodiacIsland", zodiacIsland, {});
  json.key("spaceIsland", spaceIsland, {});
  json.key("startingIslands", StartingIslands);
  json.key("startingInv", StartingInventory);
  hotelKeys(json);

  json.key("breedLevel", minBreedLevel);
  json.key("maxFriends", maxFriends, 25);
  json.key("maxPlayerLevel", maxPlayerLevel, 50);
  json.key("maxMonsterLevel", maxMonsterLevel, 20);
  json.key("maxMonsterOrder", maxMonsterOrder, 4);
  json.key("maxStructureLevel", maxStructureLevel, 20);
  json.key("maxStructureOrder", maxStructureOrder, 4);
  json.key("dailyQuestSlots", dailyQuestSlots);
  json.key("maxHelpRequests", airshipMaxHelpRequests, 3);

  json.key("monsterOrderTimer", monsterOrderTimer, 1800);
  json.key("boatOrderTimer", boatOrderTimer, 3600);
  json.key("marketModifyTimer", marketModifyTimer, 120);
  json.key("adCoinTimer", adCoinTimer, 900);
  json.key("marketPaperValidDuration", paperValidityDuration, 30);

  json.key("marketStartingSlots", marketStartingSlots, 5);
  json.key("marketMaxSlots", marketMaxSlots, 16);
  json.key("marketSlotCost", marketSlotCost, 20);
  json.key("marketMinPrice", internalMarketMinPrice, 750);
  json.key("marketMaxPrice", internalMarketMaxPrice, 1250);
  json.key("marketSellMultiplier", internalMarketSellMultiplier, 1000);
  json.key("inventorySell", internalInventorySell);
  json.key("marketDelistPercent", internalMarketDelistPercent, 20);
  json.key("marketMinStackSize", marketMinStackSize, 1);
  json.key("marketMaxStackSize", marketMaxStackSize, 99);

  json.key("orderFuzz", internalOrderFuziness);
  json.key("boatDifficulty", internalBoatDifficultyFactor, 500);
  json.key("orderXPMultiplier", internalOrderXPMultiplier, 100);
  json.key("orderGoldMultiplier", internalOrderGoldMultiplier, 100);
  json.key("giftingXPMultiplier", internalGiftingXPMultiplier, 100);
  json.key("giftingGoldMultiplier", internalGiftingGoldMultiplier, 100);
  json.key("globalXPMultiplier", internalGlobalXPMultiplier, 100);
  json.key("globalGoldMultiplier", internalGlobalGoldMultiplier, 100);

  json.key("defaultOffer", defaultOffer);
  json.key("offerGrace", offerGraceSeconds, 300);
  json.key("firstPurchase", firstPurchaseToken);
  json.key("starterPack", starterPackToken);
  json.key("bundlePack", bundlePackToken);
  json.key("lastTokenCollected", lastTokenCollected);
  json.key("adCoinCorrection", adCoinCorrection);
  json.key("adCoinClaims", adCoinClaims, adcoins);
  json.key("adCoinCredits", adCoinCredits, adcoins);
  json.key("spinnerStep", spinnerStep, diamonds);
  json.key("spinnerSpin", spinnerSpin, diamonds);

  json.key("piggybankRefill", piggybankRefill);
  json.key("piggybankCoin", piggybankCoin);
  json.key("piggybankHammer", piggybankHammer);
  json.key("piggybankXP", piggybankXP, {});

  json.key("airshipShippingTicket", airshipShippingTicket);
  json.key("airshipShippingTicketMonthly", airshipShippingTicketMonthly);
  json.key("airshipAssistTicket", airshipAssistTicket);
  json.key("airshipAssistTicketMonthly", airshipAssistTicketMonthly);
  json.key("airshipRecipeDocking", airshipRecipeDocking);
  json.key("airshipRecipeDeparting", airshipRecipeDeparting);
  json.key("airshipExcludeItems", airshipexcludedItems, {});

  json.key("chromaticRiftFragmentBoost", fragmentBoost);
  json.key("baseCrystalBoost", baseCrystalBoost);
  json.key("polishedCrystalBoost", polishedCrystalBoost);
  json.key("carvedCrystalBoost", carvedCrystalBoost);
  json.key("crytalRewardWeight", crystalRewardWeight);

  json.key("essenceCollectPerDay", maxEssencesPerDay);
  json.key("musicEssence", musicEssence, EntityStaticDbRef(143));
  json.key("plantEssence", plantEssence, EntityStaticDbRef(36));
  json.key("coldEssence", coldEssence, EntityStaticDbRef(42));
  json.key("airEssence", airEssence, EntityStaticDbRef(43));
  json.key("waterEssence", waterEssence, EntityStaticDbRef(173));
  json.key("earthEssence", earthEssence, EntityStaticDbRef(15));
  json.key("fireEssence", fireEssence, EntityStaticDbRef(114));
  json.key("deconstructorRewardEssences", deconstructorEssenceRewards, LootTableStaticDbRef(3549));
  json.key("deconstructorDeconstructionRecipe", deconstructorDeconstructionRecipe, RecipeStaticDbRef(3557));
  json.key("deconstructorRewardIngredientChance", deconstructorIngredientRewardChance, 10);
  if (json.reading()) {
    json.key("musicEssenceModifier", deconstructorMusicEssenceModifier, 10);
    json.key("elementalEssenceModifier", deconstructorElementalEssenceModifier, 25);
  }

  json.key("seasonalGeneCount", seasonalGeneCount, 4);
  json.key("seasonalEssences", seasonalEssences, {});
  json.key("seasonalMonsters", seasonalMonsters, {});
  json.key("mythicalGeneCount", mythicalGeneCount, 3);
  json.key("mythicalMonsters", mythicalMonsters, {});

  json.key("obsoleteQuests", obsoleteQuests, {});
  json.key("obsoleteAchivements", obsoleteAchievements, {});
  json.key("favoriteMonster", favoriteMonsterState, {});
}

void PlayerStateStatic::hotelKeys(JsonKeys& json) {
  // Older data knows one hotel, on the core island, and before that the castle had the beds.
  HotelInfo only{coreIsland, castle, castleBeds};
  if (json.reading()) {
    json.key("hotel", only.hotel, castle);
    json.key("hotelBeds", only.bedTable, castleBeds);
  }
  json.key("hotelsInfo", hotels, {only});
}

// --- questions that take more than a look

const HotelInfo* PlayerStateStatic::hotelInfo(std::int32_t islandId) const {
  const auto found =
      std::ranges::find(hotels, islandId, [](const HotelInfo& hotel) { return hotel.island.Id(); });
  return found == hotels.end() ? nullptr : &*found;
}

const EntityStatic* PlayerStateStatic::getHotel(std::int32_t islandId) const {
  const HotelInfo* info = hotelInfo(islandId);
  return info ? info->hotel.Object() : nullptr;
}

const XPTable* PlayerStateStatic::getHotelBeds(std::int32_t islandId) const {
  const HotelInfo* info = hotelInfo(islandId);
  return info ? info->bedTable.Object() : nullptr;
}

const XPTable* PlayerStateStatic::getCommandPiggybankXP(CommandXPEnum kind) const {
  const XPTableDbRef* table = piggybankXP.find(kind);
  return table ? table->Object() : nullptr;
}

std::int64_t PlayerStateStatic::multiplyMarketDelistPercent(std::int64_t price) const {
  return wrappingMultiply<std::int64_t>(price, internalMarketDelistPercent) / 100;
}
std::int64_t PlayerStateStatic::multiplyOrderXP(std::int64_t xp) const {
  return wrappingMultiply<std::int64_t>(xp, internalOrderXPMultiplier) / 100;
}
std::int64_t PlayerStateStatic::multiplyOrderGold(std::int64_t coins) const {
  return wrappingMultiply<std::int64_t>(coins, internalOrderGoldMultiplier) / 100;
}

bool PlayerStateStatic::isSeasonalEssence(std::int32_t id) const {
  return contains(seasonalEssences, EntityStaticDbRef(id));
}
bool PlayerStateStatic::isSeasonalMonster(std::int32_t id) const {
  return contains(seasonalMonsters, MonsterStaticDbRef(id));
}
bool PlayerStateStatic::isMythicalMonster(std::int32_t id) const {
  return contains(mythicalMonsters, MonsterStaticDbRef(id));
}

}  // namespace quav
