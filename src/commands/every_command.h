#pragma once

#include "commands/account/account_sync.h"
#include "commands/account/profile.h"
#include "commands/account/redemption_codes.h"
#include "commands/account/sessions.h"
#include "commands/breeding/breeding.h"
#include "commands/buying_missing.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/crafting/selling.h"
#include "commands/entities/buying_entities.h"
#include "commands/entities/collecting.h"
#include "commands/entities/favorites.h"
#include "commands/entities/gifts.h"
#include "commands/entities/moving.h"
#include "commands/entities/selling.h"
#include "commands/entities/settings.h"
#include "commands/exploring/hidden_objects.h"
#include "commands/exploring/missions.h"
#include "commands/exploring/rift.h"
#include "commands/exploring/teleporting.h"
#include "commands/friends/friends.h"
#include "commands/friends/leaderboards.h"
#include "commands/friends/visiting.h"
#include "commands/inventory/items.h"
#include "commands/inventory/piggybank.h"
#include "commands/inventory/tokens.h"
#include "commands/islands/land.h"
#include "commands/mail/mail.h"
#include "commands/market/buying_at_the_market.h"
#include "commands/market/stall.h"
#include "commands/market/views.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "commands/purchases/advertisements.h"
#include "commands/purchases/coupons.h"
#include "commands/purchases/purchases.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "commands/quests/progress.h"
#include "commands/server_launch.h"
#include "commands/star_chart/star_chart.h"
#include "commands/structures/slots.h"
#include "commands/structures/speedups.h"

namespace quav {

template <class... Kinds>
struct CommandList {
  // Calls what is given once for each kind: `visit([&]<class Kind> { ... })`.
  template <class Visit>
  static void visit(const Visit& visit) {
    (visit.template operator()<Kinds>(), ...);
  }
};

// All commands of the game. One that is missing here is known neither to saves nor to the server.
using EveryCommand = CommandList<
    // of several subjects
    GameDiamondsBuyMissing, ResponseLaunchCommands, ResponseSettingsCommandAttributes,
    // account
    AccountDelete, AccountSyncState, AccountUpgradeStaticData, GameCreatePlayer, GameLogout,
    GameNotificationToken, ResponseAccountSyncState, ResponseGameLogout, ResponseRedemptionCodeCheck,
    ServerFacebookID, ServerPlayerImage, ServerPlayerMessage, ServerPlayerName, ServerRedemptionCode,
    ServerRedemptionCodeCheck, ServerTutorialComplete,
    // purchases
    GameAdSegmentData, GameCheckForRewards, GameCouponView, GameMakePurchase, GameVerifyPurchase,
    ResponseAdSegmentData, ResponseCouponAdd, ResponseCouponExpire, ResponseCouponView,
    ResponseVerifyPurchase,
    // inventory
    GameEscrowCollect, GameInventoryLotto, GameInventorySell, GamePiggybankCollect, GameTokensCollect,
    ResponseInventoryAdd, ResponseTokensUpdate,
    // market
    GameMarketBuy, GameMarketBuy_v2, GameMarketCollect, GameMarketDelist, GameMarketModifyListing,
    GameMarketPaper, GameMarketSell, GameMarketTrash, GameMarketUnlockSlot, GameMarketView, ResponseMarketBuy,
    ResponseMarketBuy_v2, ResponseMarketDelist, ResponseMarketPaper, ResponseMarketView,
    // star chart
    GameBonusCollect, GameBonusNewBoard, GameBonusSpin, ResponseBonusNewBoard,
    // friends
    GameAddFacebookFriends, GameAddFriend, GameGetFriends, GameIslandLeaderboardView, GameIslandVote,
    GameLeaderboardView, GameRemoveFriend, GameResetVoteBox, GameSetFavoriteFriend, GameVisitFriend,
    ResponseAddFacebookFriends, ResponseAddFriend, ResponseGetFriends, ResponseIslandLeaderboardView,
    ResponseLeaderboardView, ResponseLeaderboardView_v2, ResponseResetVoteBox, ResponseVisitFriend,
    // mail
    GameMailCollect, GameMailDelete, GameMailRefresh, GameMailView, ResponseMailRefresh, ResponseMailView,
    // entities
    GameEntityBuy, GameEntityBuyMissing, GameEntityCollect, GameEntityCostumeChange, GameEntityFavorite,
    GameEntityMove, GameEntityMute, GameEntityRefreshFavorite, GameEntityRename, GameEntityRestore,
    GameEntitySell, GameEntityStorage, GameEntityUnlockCostume, GameEntityUpdateLikedItem, GameMonsterGift,
    // islands
    GameAddGrid, GameAddIsland, GameAddMissingInitialEntityPlacement,
    // structures
    GameHatcherySyncSlots, GameStructureAddSlot, GameStructureSpeedup, GameStructureSpeedupAd,
    // breeding
    GameBreederBreed, GameBreederCollect, GameHatcherCollect, ServerCheatMonsterLevel,
    // crafting
    GameCraftBuyMissing, GameCraftQueueAdd, GameCraftQueueAddPair, GameCraftQueueCancel,
    GameCraftQueueCollect, GameCraftQueueSell,
    // exploring
    GameDeconstructItem, GameExploreCave, GameHiddenObjCollect, GameHiddenObjForceSpawn, GameMakeAWish,
    GameRiftExploreCollect, GameRiftExplorePrep, GameTeleportCollect, GameTeleportCollect2, GameTeleportPrep,
    GameTeleportPrep2, GameTeleportPrepBuyMissing,
    // orders
    GameOrderBuyMissing, GameOrderCancel, GameOrderCollectHelp, GameOrderComplete, GameOrderHelpFriend,
    GameOrderRequestHelp, GameOrderRequestOrder, ResponseOrderCreate, ResponseOrderCreation,
    ResponseOrderHelpFriend,
    // quests
    GameAchievementCollect, GameFreeQuestCollect, GameFreeQuestEvent, GameQuestCollect, GameQuestExpire,
    GameQuestViewed, GameReplaceDailyQuest, GameRequestQuests, ResponseQuestComplete,
    ResponseReplaceDailyQuest, ResponseRequestQuests>;

}  // namespace quav
