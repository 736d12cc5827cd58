#include "commands/account/account_sync.h"
#include "commands/account/profile.h"
#include "commands/account/redemption_codes.h"
#include "commands/account/sessions.h"
#include "commands/breeding/breeding.h"
#include "commands/buying_missing.h"
#include "commands/command_table.h"
#include "commands/command_test.h"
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
#include "model/game/command_registry.h"
#include "model/player/friend.h"

namespace quav {
namespace {

template <class... Kinds>
struct KindList {
  template <class Visit>
  static void visit(const Visit& visit) {
    (visit.template operator()<Kinds>(), ...);
  }
};
using EveryKind = KindList<
    AccountDelete, AccountSyncState, AccountUpgradeStaticData, GameAchievementCollect, GameAdSegmentData,
    GameAddFacebookFriends, GameAddFriend, GameAddGrid, GameAddIsland, GameAddMissingInitialEntityPlacement,
    GameBonusCollect, GameBonusNewBoard, GameBonusSpin, GameBreederBreed, GameBreederCollect,
    GameCheckForRewards, GameCouponView, GameCraftBuyMissing, GameCraftQueueAdd, GameCraftQueueAddPair,
    GameCraftQueueCancel, GameCraftQueueCollect, GameCraftQueueSell, GameCreatePlayer, GameDeconstructItem,
    GameDiamondsBuyMissing, GameEntityBuy, GameEntityBuyMissing, GameEntityCollect, GameEntityCostumeChange,
    GameEntityFavorite, GameEntityMove, GameEntityMute, GameEntityRefreshFavorite, GameEntityRename,
    GameEntityRestore, GameEntitySell, GameEntityStorage, GameEntityUnlockCostume, GameEntityUpdateLikedItem,
    GameEscrowCollect, GameExploreCave, GameFreeQuestCollect, GameFreeQuestEvent, GameGetFriends,
    GameHatcherCollect, GameHatcherySyncSlots, GameHiddenObjCollect, GameHiddenObjForceSpawn,
    GameInventoryLotto, GameInventorySell, GameIslandLeaderboardView, GameIslandVote, GameLeaderboardView,
    GameLogout, GameMailCollect, GameMailDelete, GameMailRefresh, GameMailView, GameMakeAWish,
    GameMakePurchase, GameMarketBuy, GameMarketBuy_v2, GameMarketCollect, GameMarketDelist,
    GameMarketModifyListing, GameMarketPaper, GameMarketSell, GameMarketTrash, GameMarketUnlockSlot,
    GameMarketView, GameMonsterGift, GameNotificationToken, GameOrderBuyMissing, GameOrderCancel,
    GameOrderCollectHelp, GameOrderComplete, GameOrderHelpFriend, GameOrderRequestHelp, GameOrderRequestOrder,
    GamePiggybankCollect, GameQuestCollect, GameQuestExpire, GameQuestViewed, GameRemoveFriend,
    GameReplaceDailyQuest, GameRequestQuests, GameResetVoteBox, GameRiftExploreCollect, GameRiftExplorePrep,
    GameSetFavoriteFriend, GameStructureAddSlot, GameStructureSpeedup, GameStructureSpeedupAd,
    GameTeleportCollect, GameTeleportCollect2, GameTeleportPrep, GameTeleportPrep2,
    GameTeleportPrepBuyMissing, GameTokensCollect, GameVerifyPurchase, GameVisitFriend,
    ResponseAccountSyncState, ResponseAdSegmentData, ResponseAddFacebookFriends, ResponseAddFriend,
    ResponseBonusNewBoard, ResponseCouponAdd, ResponseCouponExpire, ResponseCouponView, ResponseGameLogout,
    ResponseGetFriends, ResponseInventoryAdd, ResponseIslandLeaderboardView, ResponseLaunchCommands,
    ResponseLeaderboardView, ResponseLeaderboardView_v2, ResponseMailRefresh, ResponseMailView,
    ResponseMarketBuy, ResponseMarketBuy_v2, ResponseMarketDelist, ResponseMarketPaper, ResponseMarketView,
    ResponseOrderCreate, ResponseOrderCreation, ResponseOrderHelpFriend, ResponseQuestComplete,
    ResponseRedemptionCodeCheck, ResponseReplaceDailyQuest, ResponseRequestQuests, ResponseResetVoteBox,
    ResponseSettingsCommandAttributes, ResponseTokensUpdate, ResponseVerifyPurchase, ResponseVisitFriend,
    ServerCheatMonsterLevel, ServerFacebookID, ServerPlayerImage, ServerPlayerMessage, ServerPlayerName,
    ServerRedemptionCode, ServerRedemptionCodeCheck, ServerTutorialComplete>;

// Some hold whole records or other commands, which have tests of their own.
template <class T>
constexpr bool isPlain = std::integral<T> || std::same_as<T, std::string>;
template <class T>
constexpr bool isPlain<std::optional<T>> = isPlain<T>;
template <class... Fields>
constexpr bool isPlain<std::tuple<Fields&...>> = (isPlain<Fields> && ...);
template <class Kind>
concept MadeOfPlainFields = requires(Kind& kind) { requires isPlain<decltype(kind.fields())>; };

struct CommandFieldsTest : CommandTest {
  void fill(bool& field) { field = !field; }
  void fill(std::string& field) { field = fmt::format("text {}", chance.rand(1000)); }
  template <class T>
  void fill(std::optional<T>& field) {
    fill(field.emplace());
  }
  template <class T>
  void fill(T& field) {
    field = static_cast<T>(chance.rand(1, 1'000'000));
  }
  template <class T>
  static void expectSame(const T& made, const T& read, const std::string& where) {
    EXPECT_EQ(made, read) << where;
  }

  RNG chance = RNG::create(7);
};

// Whatever a command is made with arrives at the server, and is there after a restart.
TEST_F(CommandFieldsTest, AllFieldsTravel) {
  std::set<std::int32_t> seen;
  int compared = 0;
  EveryKind::visit([&]<class Kind> {
    seen.insert(Kind::commandCode);
    if constexpr (MadeOfPlainFields<Kind>) {
      ++compared;
      const auto made = game().command<Kind>();
      std::apply([&](auto&... fields) { (this->fill(fields), ...); }, made->fields());
      const auto read = std::dynamic_pointer_cast<Kind>(game().internalCreateCommand(made->toJson()));
      ASSERT_TRUE(read) << made->commandName();
      EXPECT_EQ(read->when.getLong(), made->when.getLong());
      const auto compare = [&]<std::size_t... place>(std::index_sequence<place...>) {
        const auto before = made->fields(), after = read->fields();
        (expectSame(std::get<place>(before), std::get<place>(after),
                    fmt::format("{}, field {}", made->commandName(), place)),
         ...);
      };
      compare(std::make_index_sequence<std::tuple_size_v<decltype(made->fields())>>());
    }
  });
  EXPECT_GT(compared, 80);
  CommandRegistry registry;
  addCommands(registry);
  for (std::int32_t number = 0; number < 10'000; ++number) {
    if (registry.knows(number)) {
      EXPECT_TRUE(seen.contains(number)) << "EveryKind lacks " << number;
    }
  }
}

}  // namespace
}  // namespace quav
