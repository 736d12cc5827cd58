#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/structure_static.h"
#include "model/catalogue/xp_table.h"
#include "model/game/played_game.h"
#include "model/player/coupon_list.h"
#include "model/player/monster.h"

namespace quav {
namespace {

constexpr std::int32_t piggybankCoins = 10, token = 483;

struct RulesTest : testing::Test, PlayedGame {
  static void setTable(const XPTable* table, const std::map<std::int32_t, std::int32_t>& values) {
    for (const auto& [level, value] : values) const_cast<XPTable*>(table)->overrideValues[level] = value * 1000;
  }
};

TEST_F(RulesTest, OneGainCanRaiseSeveralLevels) {
  setTable(GameServerState::tuning()->getXpTable(), {{1, 10}, {2, 20}, {3, 50}});
  QuestStatic wish;
  wish.goals = QuestGoal(QuestEventName::PLAYER_LEVEL, QuestGoal::OperatorType::OpAny, 0,
                         {QuestGoal::CounterType::Unique, 9});
  const QuestPtr quest = Quest::Create(wish);
  player().getActiveQuests().push_back(quest);
  const std::int64_t saved = count(piggybankCoins);
  const XPTable* credit = GameServerState::tuning()->getCommandPiggybankXP(CommandXPEnum::LEVEL_UP);

  play(GainCommand(xp, 35));
  EXPECT_EQ(player().getLevel(), 3);
  EXPECT_EQ(count(xp), 5);
  EXPECT_EQ(quest->log->uniques, (std::vector<std::int64_t>{2, 3}));
  EXPECT_GT(credit->tableLong(2), 0);
  EXPECT_EQ(count(piggybankCoins), saved + credit->tableLong(2) + credit->tableLong(3));

  player().internalSetLevel(GameServerState::maxPlayerLevel());
  play(GainCommand(xp, 35));
  EXPECT_EQ(count(xp), 0);
}

TEST_F(RulesTest, OrdersFollowTheGenerator) {
  QuestManagerBase& quests = game().getQuestManager();
  player().internalSetLevel(8);
  Monster monster(monsterKind, 77);
  monster.setLevel(9);
  const auto twin = player().deepCopy();
  RNG rng = *player().questRNG;
  const QuestPtr order = quests.createQuestOrder(player(), monster, coreIsland).at(77);
  EXPECT_EQ(quests.createQuestOrder(*twin, monster, coreIsland).at(77)->toJson().ToString(), order->toJson().ToString());

  // Fewer goals first, then an item and a count for each, and the reward at last.
  const auto items = GameStaticState::filterOrderFlag(
      GameStaticState::filterLevel(game().getStaticData()->itemsOfType(EntityType::GENERIC), 4, 8), true);
  int goals = 3;
  for (int i = 0; i < 2; ++i) goals -= rng.rand(100) < 40;
  std::vector<std::int64_t> wanted;
  for (int i = 0; i < goals; ++i) {
    std::int32_t id;
    do id = items.at(rng.rand(static_cast<std::int32_t>(items.size())))->getDatabaseID();
    while (std::ranges::count(wanted, id));
    wanted.push_back(id);
    rng.randd();
  }
  rng.randd();
  std::vector<std::int64_t> asked;
  for (const QuestGoal& goal : order->data->goals.goals) asked.push_back(goal.value);
  EXPECT_EQ(asked, wanted);
  EXPECT_EQ(*player().questRNG, rng);
}

TEST_F(RulesTest, BeginnersAreAskedForLittle) {
  player().internalSetLevel(3);
  Monster monster(monsterKind, 77);
  monster.setLevel(20);
  for (int i = 0; i < 50; ++i) {
    const QuestPtr order = game().getQuestManager().createQuestOrder(player(), monster, coreIsland).at(77);
    for (const QuestGoal& goal : order->data->goals.goals) EXPECT_LE(goal.count.count, 3);
  }
}

TEST_F(RulesTest, UpgradesAskForWholeHundredsOfCoins) {
  const auto structure = std::dynamic_pointer_cast<Structure>(player().findEntity(coreIsland, castle));
  const_cast<StructureStatic*>(structure->getStructureStatic())->upgradeRecipe = {};  // so that nothing but coins is asked for
  for (const auto& [cost, asked] : {std::pair{250, 200}, {99, 100}, {100, 100}}) {
    setTable(GameServerState::tuning()->getStructureUpgrade_levelCost(), {{structure->getLevel(), cost}});
    const OrderMap orders = game().getQuestManager().createQuestOrder(player(), *structure, coreIsland);
    const QuestGoal& goal = orders.at(structure->getInstanceId())->data->goals.goals.back();
    EXPECT_EQ(goal.value, coins);
    EXPECT_EQ(goal.count.count, asked);
  }
}

// --- offers

struct OfferTest : RulesTest {
  OfferTest() { game().couponList = std::make_shared<CouponList>(*data->Coupons); }
  static void add(std::int32_t id, std::int64_t end, std::int32_t entity = 0) {
    const std::string limits = entity ? fmt::format(R"(, "entity": {})", entity) : "";
    game().couponList->coupons[id] = Offer::Create(
        -1, readJson(fmt::format(R"({{"id": {}, "gold": 200, "diamond": 100, "xp": 100, "rare": 100, "time": 100,
                         "requirements": 100, "validTime": {{"start": 1, "end": {}}}, "commandList": [9001, 502]{}}})",
                                 id, end, limits)));
  }
  static std::int32_t best() {
    GainCommand command(coins, 1);
    command.when = game().getTime();
    return game().findBestOffer(command, false)->getDatabaseID();
  }
};

TEST_F(OfferTest, WhatEndsFirstIsUsedFirst) {
  EXPECT_EQ(best(), 1);  // the usual prices
  add(20, start + 12 * millisPerHour);
  add(21, start + 11 * millisPerHour);
  EXPECT_EQ(best(), 21);
  add(22, start + 11 * millisPerHour - 700);
  EXPECT_EQ(best(), 21);
  add(23, start + 11 * millisPerHour - 1000);
  EXPECT_EQ(best(), 23);
  add(24, start - 1);
  EXPECT_EQ(best(), 23);
}

TEST_F(OfferTest, PurchasesDoNotUseUpTheToken) {
  add(20, start + millisPerDay, token);
  const auto use = [&](auto command) {
    command.setOffer(*game().couponList->coupons.at(20));
    play(std::move(command));
    return count(token);
  };
  player().addItem(inventory, token, 1);
  EXPECT_EQ(use(PurchaseCommand(coins, 1)), 1);
  EXPECT_EQ(use(GainCommand(coins, 1)), 0);
}

}  // namespace
}  // namespace quav
