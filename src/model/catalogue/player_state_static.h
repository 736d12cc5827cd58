#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "base/type.h"
#include "foundation/content/object_ref.h"
#include "model/catalogue/command_xp_enum.h"
#include "model/catalogue/db_ref.h"
#include "model/catalogue/favorite_monster_static_state.h"
#include "model/player/inventory_entity.h"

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
  const EntityStatic* getCoins() const { return coins.Object(); }
  const EntityStatic* getDiamonds() const { return diamonds.Object(); }
  std::int32_t getCoinsId() const { return coins.Id(); }
  std::int32_t getDiamondsId() const { return diamonds.Id(); }
  const EntityStatic* getAdcoins() const { return adcoins.Object(); }
  const EntityStatic* getXp() const { return xp.Object(); }
  const EntityStatic* getStructureUpgrade() const { return structureUpgrade.Object(); }  // in crafting queues
  const EntityStatic* getStructureDestroy() const { return structureDestroy.Object(); }  // of an obstacle

  // --- special structures
  const EntityStatic* getCave() const { return cave.Object(); }
  const EntityStatic* getRift() const { return rift.Object(); }
  const EntityStatic* getTeleporter() const { return teleporter.Object(); }
  const EntityStatic* getWhirlPool() const { return whirlPool.Object(); }
  const EntityStatic* getWishingWell() const { return wishingWell.Object(); }
  const StructureStatic* getCostumeTrunk() const { return costumeTrunk.Object(); }
  const EntityStatic* getDeconstructor() const { return deconstructor.Object(); }
  const EntityStatic* getCastle() const { return castle.Object(); }
  const EntityStatic* getVault() const { return vault.Object(); }
  const EntityStatic* getBoat() const { return boat.Object(); }
  const EntityStatic* getMarket() const { return market.Object(); }
  const StructureStatic* getHatchery() const { return hatchery.Object(); }
  const StructureStatic* getBreedingGround() const { return breedingGround.Object(); }
  const EntityStatic* getCrystalSpawner() const { return crystalSpawner.Object(); }
  const EntityStatic* getHotel(std::int32_t islandId) const;

  // --- curves, most of them by level
  const XPTable* getXpTable() const { return xpTable.Object(); }
  const XPTable* getMonsterCoinsTable() const { return monsterCoinsTable.Object(); }
  const XPTable* getDiamondItemTable() const { return diamondItemTable.Object(); }  // diamonds for coins
  const XPTable* getQueueSlotCost() const { return queueSlotCost.Object(); }
  const XPTable* getCastleBeds() const { return castleBeds.Object(); }
  const XPTable* getHotelBeds(std::int32_t islandId) const;
  const XPTable* getVaultLimit() const { return vaultLimit.Object(); }
  const XPTable* getHatcherySlots() const { return hatcherySlots.Object(); }
  const XPTable* getStructureUpgrade_levelCounts() const { return structureUpgrade_levelCounts.Object(); }
  const XPTable* getStructureUpgrade_valueCounts() const { return structureUpgrade_valueCounts.Object(); }
  const XPTable* getStructureUpgrade_levelCost() const { return structureUpgrade_levelCost.Object(); }

  // --- islands and new players
  const IslandStatic* getCoreIsland() const { return coreIsland.Object(); }
  std::int32_t getCoreIslandId() const { return coreIsland.Id(); }
  const IslandStatic* getLimboIsland() const { return limboIsland.Object(); }
  const IslandStatic* getZodiacIsland() const { return zodiacIsland.Object(); }
  const IslandStatic* getSpaceIsland() const { return spaceIsland.Object(); }
  std::int32_t getSpaceIslandId() const { return spaceIsland.Id(); }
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
  const Offer* getDefaultOffer() const { return defaultOffer.Object(); }
  std::int32_t getDefaultOfferId() const { return defaultOffer.Id(); }
  std::int32_t offerGraceSeconds = 0;  // in milliseconds, whatever its name says: the server agrees
  const TokenStatic* getFirstPurchaseToken() const { return firstPurchaseToken.Object(); }
  const TokenStatic* getStarterPackToken() const { return starterPackToken.Object(); }
  const TokenStatic* getBundlePackToken() const { return bundlePackToken.Object(); }
  const TimeStampStatic* getLastTokenCollected() const { return lastTokenCollected.Object(); }
  const TimeStampStatic* getAdCoinCorrection() const { return adCoinCorrection.Object(); }
  const EntityStatic* getAdcoinClaims() const { return adCoinClaims.Object(); }
  const EntityStatic* getAdcoinCredits() const { return adCoinCredits.Object(); }
  const EntityStatic* getSpinnerStep() const { return spinnerStep.Object(); }
  const EntityStatic* getSpinnerSpin() const { return spinnerSpin.Object(); }

  // --- the piggy bank
  std::int32_t getPiggybankRefill() const { return piggybankRefill; }
  const EntityStatic* getPiggybankCoin() const { return piggybankCoin.Object(); }
  const EntityStatic* getPiggybankHammer() const { return piggybankHammer.Object(); }
  const XPTable* getCommandPiggybankXP(CommandXPEnum kind) const;

  // --- the airship
  const EntityStatic* getAirshipShippingTicket() const { return airshipShippingTicket.Object(); }
  const EntityStatic* getAirshipShippingTicketMonthly() const {
    return airshipShippingTicketMonthly.Object();
  }
  const EntityStatic* getAirshipAssistTicket() const { return airshipAssistTicket.Object(); }
  const EntityStatic* getAirshipAssistTicketMonthly() const { return airshipAssistTicketMonthly.Object(); }
  const RecipeStatic* getAirshipRecipeDocking() const { return airshipRecipeDocking.Object(); }
  const RecipeStatic* getAirshipRecipeDeparting() const { return airshipRecipeDeparting.Object(); }
  std::vector<EntityStaticDbRef> airshipexcludedItems;

  // --- crystals, in parts per billion for each one used in the rift
  std::int32_t GetFragmentBoost() const { return fragmentBoost; }
  std::int32_t GetBaseCrystalBoost() const { return baseCrystalBoost; }
  std::int32_t GetPolishedCrystalBoost() const { return polishedCrystalBoost; }
  std::int32_t GetCarvedCrystalBoost() const { return carvedCrystalBoost; }
  std::int32_t GetCrystalRewardWeight() const { return crystalRewardWeight; }  // in percent

  // --- essences
  std::int32_t getMaxEssencesPerDay() const { return maxEssencesPerDay; }
  const EntityStatic* getMusicEssence() const { return musicEssence.Object(); }
  const EntityStatic* getPlantEssence() const { return plantEssence.Object(); }
  const EntityStatic* getColdEssence() const { return coldEssence.Object(); }
  const EntityStatic* getAirEssence() const { return airEssence.Object(); }
  const EntityStatic* getWaterEssence() const { return waterEssence.Object(); }
  const EntityStatic* getEarthEssence() const { return earthEssence.Object(); }
  const EntityStatic* getFireEssence() const { return fireEssence.Object(); }
  const LootTableStatic* getElementEssenceLootTable() const { return deconstructorEssenceRewards.Object(); }
  const RecipeStatic* getDeconstructorDeconstructionRecipe() const {
    return deconstructorDeconstructionRecipe.Object();
  }
  // In percent.
  std::int32_t getIngredientRewardChance() const { return deconstructorIngredientRewardChance; }
  // What the deconstructor divides an item's diamond value by.
  std::int32_t getDeconstructorMusicEssenceModifier() const { return deconstructorMusicEssenceModifier; }
  std::int32_t getDeconstructorElementalEssenceModifier() const {
    return deconstructorElementalEssenceModifier;
  }

  // --- seasons and myths
  std::int32_t getSeasonalGeneCount() const { return seasonalGeneCount; }
  std::int32_t getMythicalGeneCount() const { return mythicalGeneCount; }
  bool isSeasonalEssence(std::int32_t id) const;
  bool isSeasonalMonster(std::int32_t id) const;
  bool isMythicalMonster(std::int32_t id) const;

  // --- quests and favourites
  const std::vector<ObsoleteQuestMap>& getObsoleteQuests() const { return obsoleteQuests; }
  const std::vector<ObsoleteQuestMap>& getObsoleteAchievements() const { return obsoleteAchievements; }
  const FavoriteMonsterStaticState& getFavoriteMonsterState() const { return favoriteMonsterState; }

 private:
  static float thousandths(std::int32_t stored) { return static_cast<float>(stored) / 1000; }
  static float hundredths(std::int32_t stored) { return static_cast<float>(stored) / 100; }
  const HotelInfo* hotelInfo(std::int32_t islandId) const;
  void hotelKeys(JsonKeys& json);

  EntityStaticDbRef coins, diamonds, adcoins, xp, structureUpgrade, structureDestroy;

  EntityStaticDbRef cave, rift, teleporter, whirlPool, wishingWell, deconstructor, castle, vault, boat,
      market, crystalSpawner;
  StructureStaticDbRef costumeTrunk, hatchery, breedingGround;
  std::vector<HotelInfo> hotels;

  XPTableDbRef xpTable, monsterCoinsTable, diamondItemTable, queueSlotCost, castleBeds, vaultLimit,
      hatcherySlots, structureUpgrade_levelCounts, structureUpgrade_valueCounts, structureUpgrade_levelCost;
  IslandStaticDbRef coreIsland, limboIsland, zodiacIsland, spaceIsland;

  std::int32_t internalMarketMinPrice = 0, internalMarketMaxPrice = 0, internalMarketSellMultiplier = 0,
               internalInventorySell = 0, internalMarketDelistPercent = 0;
  std::int32_t internalOrderFuziness = 0, internalBoatDifficultyFactor = 0, internalOrderXPMultiplier = 0,
               internalOrderGoldMultiplier = 0, internalGiftingXPMultiplier = 0,
               internalGiftingGoldMultiplier = 0, internalGlobalXPMultiplier = 0,
               internalGlobalGoldMultiplier = 0;

  OfferDbRef defaultOffer;
  TokenStaticDbRef firstPurchaseToken, starterPackToken, bundlePackToken;
  TimeStampStaticDbRef lastTokenCollected, adCoinCorrection;
  EntityStaticDbRef adCoinClaims, adCoinCredits, spinnerStep, spinnerSpin;

  std::int32_t piggybankRefill = 0;
  EntityStaticDbRef piggybankCoin, piggybankHammer;
  OrderedMap<CommandXPEnum, XPTableDbRef> piggybankXP;

  EntityStaticDbRef airshipShippingTicket, airshipShippingTicketMonthly, airshipAssistTicket,
      airshipAssistTicketMonthly;
  RecipeStaticDbRef airshipRecipeDocking, airshipRecipeDeparting;

  std::int32_t fragmentBoost = 0, baseCrystalBoost = 0, polishedCrystalBoost = 0, carvedCrystalBoost = 0,
               crystalRewardWeight = 0;
  std::int32_t maxEssencesPerDay = 0;
  EntityStaticDbRef musicEssence, plantEssence, coldEssence, airEssence, waterEssence, earthEssence,
      fireEssence;
  LootTableStaticDbRef deconstructorEssenceRewards;
  RecipeStaticDbRef deconstructorDeconstructionRecipe;
  std::int32_t deconstructorIngredientRewardChance = 0, deconstructorMusicEssenceModifier = 0,
               deconstructorElementalEssenceModifier = 0;

  std::int32_t seasonalGeneCount = 4, mythicalGeneCount = 3;
  std::vector<EntityStaticDbRef> seasonalEssences;
  std::vector<MonsterStaticDbRef> seasonalMonsters, mythicalMonsters;

  std::vector<ObsoleteQuestMap> obsoleteQuests, obsoleteAchievements;
  FavoriteMonsterStaticState favoriteMonsterState;
};

}  // namespace quav
