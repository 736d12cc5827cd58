#include "commands/breeding/breeding.h"
#include "commands/buying_missing.h"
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
#include "commands/exploring/hidden_objects.h"
#include "commands/exploring/missions.h"
#include "commands/exploring/rift.h"
#include "commands/exploring/teleporting.h"
#include "commands/inventory/items.h"
#include "commands/islands/land.h"
#include "commands/mail/mail.h"
#include "commands/market/buying_at_the_market.h"
#include "commands/market/stall.h"
#include "commands/orders/helping.h"
#include "commands/orders/ordering.h"
#include "commands/quests/collecting.h"
#include "commands/star_chart/star_chart.h"
#include "commands/structures/slots.h"
#include "commands/structures/speedups.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/schedules/schedules.h"

namespace quav {
namespace {

// Somebody who tries whatever comes to mind, with what there is and what there isn't.
struct ChanceTest : CommandTest {
  static constexpr std::int32_t chart = 470;
  RNG chance = RNG::create(7);

  // Things to collect, for both players.
  ChanceTest() {
    player().registerActiveBoard(std::make_shared<SpinnerBoardProgress>(RNG::create(7), chart));
    Mail mail;
    mail.id = "m";
    for (const std::int32_t kind : {coins, mango, monsterKind, decoration}) {
      Attachment& gift = mail.entities[std::to_string(mail.entities.size())];
      gift.dbId = kind;
      gift.amount = 100;
      gift.level = gift.slots = 1;
    }
    player().mailbox->addMail(mail);
    game().resetPlayerState(game().clientVersion, player().toJson());
  }

  std::int32_t pick(std::initializer_list<std::int32_t> choices) {
    return choices.begin()[chance.rand(static_cast<std::int32_t>(choices.size()))];
  }
  std::int32_t tile() { return chance.rand(20) - 1; }
  std::int32_t island() { return pick({homeIsland, homeIsland, otherIsland, otherIsland, -1, 0, 99}); }
  std::int32_t thing() {
    const std::vector<WorldEntityPtr> things = player().getInstanceItems();
    const auto count = static_cast<std::int32_t>(things.size());
    return chance.rand(10) ? things[chance.rand(count)]->instanceId : chance.rand(99);
  }
  std::int32_t gate() {
    const std::shared_ptr<Structure> gate = player().findTeleporter();
    return gate ? gate->instanceId : thing();
  }
  std::int32_t slot() { return chance.rand(7) - 1; }
  std::int32_t order() { return chance.rand(2) ? thing() : -chance.rand(99); }
  std::int32_t kind() {
    return pick(
        {200, 201, 202, 204, 303, 304, 314, 320, 321, 322, teleporter, rift, 400, 401, 402, 407, mango, -1});
  }

  std::shared_ptr<ServerCommand> anything() {
    const bool flip = chance.rand(2);
    switch (chance.rand(36)) {
      case 0:
      case 1:
      case 2:
        return game().command<GameEntityBuy>(kind(), island(), chance.rand(3), tile(), tile(), flip);
      case 3:
        return game().command<GameEntityMove>(thing(), island(), chance.rand(3), tile(), tile(), flip);
      case 4:
        return game().command<GameEntitySell>(thing());
      case 5:
        return game().command<GameEntityStorage>(thing());
      case 6:
        return game().command<GameEntityRestore>(thing(), island(), chance.rand(3), tile(), tile(), flip);
      case 7:
        return game().command<GameEntityCollect>(thing());
      case 8:
        return game().command<GameMonsterGift>(thing(), mango, chance.rand(4));
      case 9:
        return game().command<GameAddIsland>(island());
      case 10:
        return game().command<GameAddGrid>(island(), chance.rand(8));
      case 11:
        return game().command<GameHiddenObjCollect>(90, island(), thing());
      case 12:
        return game().command<GameHiddenObjForceSpawn>(island(), thing());
      case 13:
        return game().command<GameTeleportPrep2>(gate(), thing(), island());
      case 14:
        return game().command<GameTeleportCollect2>(gate(), -1, 0, tile(), tile(), flip);
      case 15:
        return game().command<GameTeleportPrep>(gate(), thing(), island());
      case 16:
        return game().command<GameTeleportCollect>(gate(), 0, tile(), tile(), flip);
      case 17:
        return game().command<GameOrderComplete>(order());
      case 18:
        return game().command<GameOrderCancel>(order());
      case 19:
        return game().command<GameOrderBuyMissing>(order());
      case 20:
        return game().command<GameInventorySell>(mango, chance.rand(4), chance.rand(20) - 1);
      case 21:
      case 22:
        return game().command<GameMarketSell>(slot(), mango, chance.rand(4), chance.rand(70), 0);
      case 23:
        return game().command<GameMarketModifyListing>(slot(), chance.rand(60), 1);
      case 24:
        return game().command<GameMarketTrash>(slot());
      case 25:
        return game().command<GameMarketUnlockSlot>();
      case 26:
        return game().command<GameMarketBuy_v2>("Ann", slot(), mango, chance.rand(4), chance.rand(60) - 1);
      case 27:
      case 28:
        return game().command<ResponseMarketBuy_v2>(mango, chance.rand(4), chance.rand(4) == 0);
      case 29:
        return game().command<GameEscrowCollect>(mango, chance.rand(4));
      case 30:
        return game().command<GameBonusSpin>(chart, chance.rand(3));
      case 31:
        return game().command<GameBonusCollect>(chart, chance.rand(21), island(), chance.rand(3), tile(),
                                                tile(), flip);
      case 32:
        return game().command<GameMailCollect>(std::string("m"), std::to_string(chance.rand(5)), island(),
                                               chance.rand(3), tile(), tile(), flip);
      case 33:
        return game().command<GameQuestCollect>(chance.rand(10));
      case 34:
        return game().command<GameAchievementCollect>(chance.rand(5));
      default:
        return game().command<GameOrderRequestHelp>(order());
    }
  }

  // --- what goes on in structures

  std::int32_t structure() {
    std::vector<std::int32_t> ids;
    for (const WorldEntityPtr& one : player().getInstanceItems()) {
      if (one->getObjectType() == EntityType::STRUCTURE) ids.push_back(one->instanceId);
    }
    return ids[chance.rand(static_cast<std::int32_t>(ids.size()))];
  }
  std::int32_t structure(std::int32_t kind) {
    const auto all = findAllEntitiesByStatic(player(), *catalogue().getItemByID(kind));
    return all.empty() || chance.rand(20) == 0 ? structure() : all[0]->instanceId;
  }
  std::int32_t monster() {
    const std::vector<MonsterPtr> all = getPlayerMonsters(player(), homeIsland);
    return all.empty() || chance.rand(20) == 0
               ? thing()
               : all[chance.rand(static_cast<std::int32_t>(all.size()))]->instanceId;
  }
  std::int32_t recipe(std::int32_t id) {
    const auto& recipes = entity<Structure>(id)->getStructureStatic()->recipeBook.recipes;
    return recipes.empty() ? 0 : recipes[chance.rand(static_cast<std::int32_t>(recipes.size()))].Id();
  }
  std::int32_t item() {
    const InventoryEntityList all = player().inventory.getItemList();
    return all[chance.rand(static_cast<std::int32_t>(all.size()))]->getDatabaseID();
  }

  std::shared_ptr<ServerCommand> anyWork() {
    const std::int32_t one = structure();
    const bool flip = chance.rand(2);
    switch (chance.rand(30)) {
      case 0:
      case 1:
        return game().command<GameCraftQueueAdd>(one, recipe(one));
      case 2: {
        const std::shared_ptr<ServerCommand> craft = game().command<GameCraftQueueAdd>(one, recipe(one));
        return game().command<GameDiamondsBuyMissing>(craft);
      }
      case 3:
        return game().command<GameCraftQueueAddPair>(structure(305), item(), item());
      case 4:
        return game().command<GameCraftQueueCancel>(one, slot());
      case 5:
        return game().command<GameCraftQueueSell>(one, slot());
      case 6:
      case 7:
      case 8:
      case 9:
        // Eggs have a command of their own, which says where the monster goes.
        return game().command<GameCraftQueueCollect>(one == nursery ? farm : one, std::max(slot() - 3, 0));
      case 10:
      case 11:
        return game().command<GameBreederBreed>(structure(breedingGround), monster(), monster());
      case 12:
      case 13:
        return game().command<GameBreederCollect>(structure(breedingGround), structure(302));
      case 14:
      case 15:
        return game().command<GameHatcherCollect>(structure(302), chance.rand(3), tile(), tile(), flip,
                                                  std::max(slot() - 3, 0));
      case 16:
        return game().command<GameExploreCave>(structure(304), monster());
      case 17: {
        const std::int32_t well = structure(3379);
        return game().command<GameMakeAWish>(well, recipe(well));
      }
      case 18: {
        const std::int32_t press = structure(3548);
        return game().command<GameDeconstructItem>(press, recipe(press));
      }
      case 19:
        return game().command<GameRiftExplorePrep>(
            structure(rift), monster(), homeIsland, pick({-1, 230, 231, 232}), std::int64_t{chance.rand(5)},
            pick({-1, 90, 91}), std::int64_t{chance.rand(2)}, std::string("open"));
      case 20:
      case 21:
        return game().command<GameRiftExploreCollect>(structure(rift), homeIsland, chance.rand(3), tile(),
                                                      tile(), flip);
      case 22:
      case 23:
        return game().command<GameStructureSpeedup>(chance.rand(5) ? one : monster(), slot());
      case 24:
        return game().command<GameStructureSpeedupAd>(one, std::int32_t{5}, chance.rand(3), slot());
      case 25:
        return game().command<GameStructureAddSlot>(one);
      case 26:
        if (chance.rand(5))
          return game().command<GameEntityRestore>(one, homeIsland, 1, tile(), tile(), flip);
        return chance.rand(2) ? std::shared_ptr<ServerCommand>(game().command<GameEntitySell>(one))
                              : game().command<GameEntityStorage>(one);
      case 27:
        return game().command<GameEntityUpdateLikedItem>(monster(), thing(), flip);
      default:
        return game().command<GameEntityRefreshFavorite>(chance.rand(2) ? monster() : 0);
    }
  }

  // Whoever travels is on the way in some structure.
  static void expectNobodyLost() {
    for (const MonsterPtr& traveller : getPlayerMonsters(player(), 0)) {
      if (player().inStorage(*traveller)) continue;
      const auto holds = [&](const WorldEntityPtr& one) {
        const auto* structure = dynamic_cast<const Structure*>(one.get());
        const CraftingQueue* queue = structure ? &structure->craftingQueue : nullptr;
        return queue && queue->peek() && std::ranges::count(queue->specializedData, traveller->instanceId);
      };
      ASSERT_TRUE(std::ranges::any_of(player().getInstanceItems(), holds)) << traveller->instanceId;
    }
  }

  void tryOut(int times, const std::function<std::shared_ptr<ServerCommand>()>& make) {
    for (int i = 0; i < times; ++i) {
      if (i % 40 == 0) {
        play<GainCommand>(coins, 500);
        play<GainCommand>(xp, 40);
        play<GainCommand>(std::int32_t{2}, 20);
        for (const InventoryEntityPtr& item : player().inventory.getItemList()) {
          ASSERT_GE(item->count, 0) << item->getDatabaseID();
        }
      }
      pass(chance.rand(60'000));
      const auto command = make();
      SCOPED_TRACE(command->toJson().ToString());
      const ValidationCode code = command->valid(player());
      if (code == ValidationCode::SUCCESS || code == ValidationCode::IS_RESPONSE) {
        game().processGameCommand(*command);
        game().currentQueue->Add(command);
        ASSERT_NO_FATAL_FAILURE(expectNobodyLost());
      }
      if (i % 100 != 0) continue;
      send();
      confirm();
      ASSERT_EQ(difference(player().toJson().ToString(), game().expectedServerState().ToString()), "");
    }
  }
};

TEST_F(ChanceTest, ClientAndServerAgreeWhateverThePlayerTries) {
  tryOut(20000, [this] { return anything(); });
}

TEST_F(ChanceTest, TheyAgreeOnWhatStructuresMake) {
  Schedules::Instance()->Init(
      ServerTime(), ServerTime(),
      readJson(fmt::format(
          R"({{"rs": [{{"id":"open", "event_start_times":[{{"start":{}, "end":{}}}], "monsters":[200, 201],
             "islands":[1], "fragmentAmountBonuses":[]}}]}})",
          start - 1000, start + 3600'000'000)));
  player().info.level = 20;
  for (const std::int32_t id : {pipfrond, bombu}) entity<Monster>(id)->setLevel(8);
  player().addIslandPopulated(otherIsland, game().getTime());
  for (const std::int32_t kind : {304, 305, 321, 322, 3379, 3548, rift, teleporter}) build(kind);
  for (const std::int32_t item : {5, 15, 36, 50, 51, 52, 90, 114, 230, 231, 232})
    player().inventory.internalSetItem({item, 10});
  entity<Structure>(1)->setLevel(10);
  const JsonObject settled = player().toJson();
  for (int i = 0; i < 10; ++i) {
    game().resetPlayerState(game().clientVersion, settled);
    if (i == 5) {  // the other half goes by older rules
      game().staticDataVersion = 14343;
      game().clientVersion = 14013;
    }
    ASSERT_NO_FATAL_FAILURE(tryOut(2000, [this] { return chance.rand(3) ? anyWork() : anything(); })) << i;
  }
}

}  // namespace
}  // namespace quav
