#pragma once

namespace quav {

// Which rules hold: where one changed, it names the first version that has the new way.
int getClientVersion();
int getStaticDataVersion();

// Changes that came with a version of the static data.
namespace dataSince {
inline constexpr int fullBreedingGrounds = 6194;  // before, they took in more pairs than they had room for
inline constexpr int removedAchievements = 7057;  // achievements that are gone leave the save
inline constexpr int separateQuestIds = 8628;     // the client's ids are odd and the server's even
inline constexpr int favorites = 9640;
inline constexpr int drawnFavorites = 9912;  // some monsters become favourites by themselves
inline constexpr int favoritesPayBetter = 9912;
inline constexpr int ownedStructures = 10506;  // quests count how many stand
inline constexpr int obsoleteQuests = 10632;   // nobody gets them any more
inline constexpr int ordersForUpgrades = 11425;
inline constexpr int upgradesWithoutCoins = 11722;  // orders of structures pay experience only
inline constexpr int delistingNeedsSpace = 11723;   // beside what is in the vault already
inline constexpr int ordersByMonsterLevel = 14015;  // a monster asks for things of its own level
inline constexpr int busyExplorers = 14015;
inline constexpr int upgradesSpeedQueues = 14015;  // also what is in the queue already
inline constexpr int coinsByMonster = 14344;       // before, all monsters of a kind shared one timer
inline constexpr int ordersStartAtOnce = 14344;    // a new player's monsters want something from the start
inline constexpr int risingPrices = 14344;         // each further structure has a price of its own
inline constexpr int monstersOwnRecipes = 14344;   // breeding and hatching do not make a monster
inline constexpr int likesAreFound = 14344;        // a monster that likes nothing yet looks around anew
inline constexpr int busyMonsters = 14344;         // a monster that is out exploring is not picked
inline constexpr int separateTimers = 14344;       // items of some structures run side by side
inline constexpr int orderMultipliers = 14344;
inline constexpr int marketVisible = 14344;  // some items are not for the market
inline constexpr int missingItems = 14344;
inline constexpr int favoritesPayOnlyCurrency = 14344;  // and nothing else that the order gives
inline constexpr int integerCoins = 14594;              // client and server count alike
inline constexpr int storageUnchecked = 14653;
inline constexpr int storageNeedsHotel = 14654;
inline constexpr int idleRiftBonuses = 14750;  // before, clients expected their keys
inline constexpr int marketRefunds = 14750;    // who comes too late has the coins back
inline constexpr int uncountedGifts = 14751;   // what was a gift does not raise the next price
inline constexpr int noNegativeTimes = 14751;
inline constexpr int islandRules = 14751;  // definitions say on which islands they may stand
inline constexpr int hotelsEverywhere = 14751;
inline constexpr int widerOrders = 14751;  // monsters ask for things of up to three times their level
inline constexpr int chromaticsNeedBeds = 14751;
inline constexpr int itemTimeLeft = 14751;  // before, only the first item's time did
inline constexpr int riftBonuses = 14865;
inline constexpr int ownTimeLeft = 15076;        // before, an item's time counted from the start of the queue
inline constexpr int salesByIsland = 15076;      // the price is that of the island
inline constexpr int hatchedOnlyAtHome = 15503;  // a monster bought elsewhere comes by teleport
inline constexpr int salesForThreeQuarters = 15940;  // before, for half
inline constexpr int levelTold = 16455;  // quests that follow others hear which level the player has reached
inline constexpr int costumes = 17298;
inline constexpr int fixedPrices = 17780;  // entries can be worth what their cost says, whatever makes them
inline constexpr int pricedDecorations = 17796;  // their diamonds follow from their cost
}  // namespace dataSince

// Changes that came with a version of the client.
namespace clientSince {
inline constexpr int gridsByLevel = 5501;  // ground opens with the level
inline constexpr int visitorForm = 5691;   // a friend does not get the whole save
inline constexpr int newspaperColumns = 8142;
inline constexpr int offerLimits = 8150;     // offers can hold for some platforms, versions and entries only
inline constexpr int drawnNames = 8929;      // before, a drawn name was sent as if the player had chosen it
inline constexpr int plainMail = 9250;       // texts stand in JSON as they are
inline constexpr int deviceObject = 10035;   // older clients keep the device as a text
inline constexpr int sureFirstSpin = 10830;  // it is known what a board's first throw shows
inline constexpr int purchasesFitWhole = 11895;  // before, one of the goods had to fit
inline constexpr int severalMails = 12832;       // a purchase can come in more than one
inline constexpr int busyExplorers = 14014;
inline constexpr int gridsBringHatcherySlots = 14344;
inline constexpr int monstersSellForHalf = 15991;  // and all else for three quarters
inline constexpr int countedPurchases = 16017;     // quests count what was bought as made
inline constexpr int laterDay = 16072;             // the daily rewards reset three hours later
inline constexpr int rareGenesCountForMore = 16443;
inline constexpr int countedEssences = 17298;  // crystal spawners count the seasonal essences of a day
inline constexpr int rareGenesEarnMore = 17421;
inline constexpr int oneSeasonalDraw = 17421;
inline constexpr int rareGenesTravelFurther = 17421;
inline constexpr int costumesSell = 17421;   // with the monster that wears them
inline constexpr int caveKeepsWord = 17487;  // the preview comes true
inline constexpr int offersOnMaterials = 17578;
inline constexpr int refundsAtOnce = 17578;  // before, they waited in escrow
inline constexpr int wishesPay = 17742;
inline constexpr int deconstructionPays = 17796;
inline constexpr int essencesReported = 17796;
}  // namespace clientSince

// Changes that hold once both have reached the version.
namespace bothSince {
inline constexpr int livelyOrders = 7610;  // size and reward of an order are drawn
inline constexpr int smallerOrders = 8140;
}  // namespace bothSince

}  // namespace quav
