#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "base/type.h"
#include "foundation/content/object_ref.h"
#include "model/catalogue/command_xp_enum.h"
#include "model/catalogue/db_ref.h"
#include "model/catalogue/entities/favorite_monster_static_state.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

// A quest that is no longer handed out, and the quests that count as done for whoever had collected it.
struct ObsoleteQuestMap {
  std::int32_t obsolete = 0;
  std::vector<std::int32_t> autoCompleteNew;
};

// The island's hotel, and how many beds it gives by level.
struct HotelInfo {
  IslandStaticDbRef island;
  EntityStaticDbRef hotel;
  XPTableDbRef bedTable;
};

// The tuning of the whole game: which definitions play the fixed roles in the rules, and the numbers that
// hold for everybody. A role that the catalogue leaves open is none.
class PlayerStateStatic {
 public:
  void jsonKeys(JsonKeys& json);
  static void describe(TypeBuilder<PlayerStateStatic>& type) {
    type.fields<&PlayerStateStatic::DefaultIslandCamera>();
  }

  // --- currencies and stand-ins
  EntityStaticDbRef coins, diamonds, adcoins, xp;
  EntityStaticDbRef structureUpgrade;  // in crafting queues
  EntityStaticDbRef structureDestroy;  // of an obstacle

  // --- special structures
  EntityStaticDbRef cave, rift, teleporter, whirlPool, wishingWell, deconstructor, castle, vault, boat,
      market, crystalSpawner;
  StructureStaticDbRef costumeTrunk, hatchery, breedingGround;
  std::vector<HotelInfo> hotels;
  const EntityStatic* getHotel(std::int32_t islandId) const;  // none where there is no hotel
  const XPTable* getHotelBeds(std::int32_t islandId) const;

  // --- curves, most of them by level
  XPTableDbRef xpTable, monsterCoinsTable, queueSlotCost, castleBeds, vaultLimit, hatcherySlots;
  XPTableDbRef diamondItemTable;  // diamonds for coins
  XPTableDbRef structureUpgrade_levelCounts, structureUpgrade_valueCounts, structureUpgrade_levelCost;

  // --- islands and new players
  IslandStaticDbRef coreIsland, limboIsland, zodiacIsland, spaceIsland;
  TemplateRef DefaultIslandCamera;
  std::vector<IslandStaticDbRef> StartingIslands;
  InventoryEntityList StartingInventory;

  // --- limits
  std::int32_t minBreedLevel = 0;
  std::int32_t maxFriends = 0;
  std::int32_t maxPlayerLevel = 0;
  std::int32_t maxMonsterLevel = 0;
  std::int32_t maxMonsterOrder = 0;
  std::int32_t maxStructureLevel = 0;
  std::int32_t maxStructureOrder = 0;
  std::int32_t dailyQuestSlots = 0;
  std::int32_t airshipMaxHelpRequests = 0;

  // --- times in seconds
  std::int32_t monsterOrderTimer = 0;  // from cancelling an order to the next one
  std::int32_t boatOrderTimer = 0;     // how long the airship docks
  std::int32_t marketModifyTimer = 0;  // how long a listing must stand before it can change
  std::int32_t adCoinTimer = 0;        // what one advertisement speeds up
  std::int32_t paperValidityDuration = 0;

  // --- the market
  std::int32_t marketStartingSlots = 0;
  std::int32_t marketMaxSlots = 0;
  std::int32_t marketSlotCost = 0;  // in diamonds
  std::int32_t marketMinStackSize = 0;
  std::int32_t marketMaxStackSize = 0;
  float marketMinPrice() const { return thousandths(internalMarketMinPrice); }
  float marketMaxPrice() const { return thousandths(internalMarketMaxPrice); }
  float marketSellMultiplier() const { return thousandths(internalMarketSellMultiplier); }
  float inventorySell() const { return thousandths(internalInventorySell); }
  std::int64_t multiplyMarketDelistPercent(std::int64_t price) const;

  // --- orders and rewards
  float orderFuziness() const { return thousandths(internalOrderFuziness); }
  float boatDifficultyFactor() const { return thousandths(internalBoatDifficultyFactor); }
  float orderXPMultiplier() const { return hundredths(internalOrderXPMultiplier); }
  float orderGoldMultiplier() const { return hundredths(internalOrderGoldMultiplier); }
  float giftingXPMultiplier() const { return hundredths(internalGiftingXPMultiplier); }
  float giftingGoldMultiplier() const { return hundredths(internalGiftingGoldMultiplier); }
  float xpGlobalMultiplier() const { return hundredths(internalGlobalXPMultiplier); }
  float goldGlobalMultiplier() const { return hundredths(internalGlobalGoldMultiplier); }
  std::int64_t multiplyOrderXP(std::int64_t xp) const;
  std::int64_t multiplyOrderGold(std::int64_t coins) const;

  // --- offers, tokens, the star chart
  OfferDbRef defaultOffer;
  std::int32_t offerGraceSeconds = 0;  // in milliseconds, whatever its name says: the server agrees
  TokenStaticDbRef firstPurchaseToken, starterPackToken, bundlePackToken;
  TimeStampStaticDbRef lastTokenCollected, adCoinCorrection;
  EntityStaticDbRef adCoinClaims, adCoinCredits, spinnerStep, spinnerSpin;

  // --- the piggy bank
  std::int32_t piggybankRefill = 0;
  EntityStaticDbRef piggybankCoin, piggybankHammer;
  OrderedMap<CommandXPEnum, XPTableDbRef> piggybankXP;
  const XPTable* getCommandPiggybankXP(CommandXPEnum kind) const;  // none where it gets nothing

  // --- the airship
  EntityStaticDbRef airshipShippingTicket, airshipShippingTicketMonthly, airshipAssistTicket,
      airshipAssistTicketMonthly;
  RecipeStaticDbRef airshipRecipeDocking, airshipRecipeDeparting;
  std::vector<EntityStaticDbRef> airshipexcludedItems;

  // --- crystals, in parts per billion for each one used in the rift
  std::int32_t fragmentBoost = 0, baseCrystalBoost = 0, polishedCrystalBoost = 0, carvedCrystalBoost = 0;
  std::int32_t crystalRewardWeight = 0;  // in percent

  // --- essences
  std::int32_t maxEssencesPerDay = 0;
  EntityStaticDbRef musicEssence, plantEssence, coldEssence, airEssence, waterEssence, earthEssence,
      fireEssence;
  LootTableStaticDbRef deconstructorEssenceRewards;
  RecipeStaticDbRef deconstructorDeconstructionRecipe;
  std::int32_t deconstructorIngredientRewardChance = 0;  // in percent
  // What the deconstructor divides an item's diamond value by.
  std::int32_t deconstructorMusicEssenceModifier = 0, deconstructorElementalEssenceModifier = 0;

  // --- seasons and myths
  std::int32_t seasonalGeneCount = 4, mythicalGeneCount = 3;
  std::vector<EntityStaticDbRef> seasonalEssences;
  std::vector<MonsterStaticDbRef> seasonalMonsters, mythicalMonsters;
  bool isSeasonalEssence(std::int32_t id) const;
  bool isSeasonalMonster(std::int32_t id) const;
  bool isMythicalMonster(std::int32_t id) const;

  // --- quests and favourites
  std::vector<ObsoleteQuestMap> obsoleteQuests, obsoleteAchievements;
  FavoriteMonsterStaticState favoriteMonsterState;

 private:
  static float thousandths(std::int32_t stored) { return static_cast<float>(stored) / 1000; }
  static float hundredths(std::int32_t stored) { return static_cast<float>(stored) / 100; }
  const HotelInfo* hotelInfo(std::int32_t islandId) const;
  void hotelKeys(JsonKeys& json);

  // As they are stored: market and order factors in thousandths, multipliers and the percentage in
  // hundredths.
  std::int32_t internalMarketMinPrice = 0, internalMarketMaxPrice = 0, internalMarketSellMultiplier = 0,
               internalInventorySell = 0, internalMarketDelistPercent = 0;
  std::int32_t internalOrderFuziness = 0, internalBoatDifficultyFactor = 0, internalOrderXPMultiplier = 0,
               internalOrderGoldMultiplier = 0, internalGiftingXPMultiplier = 0,
               internalGiftingGoldMultiplier = 0, internalGlobalXPMultiplier = 0,
               internalGlobalGoldMultiplier = 0;
};

}  // namespace quav
