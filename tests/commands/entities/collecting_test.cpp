#include "commands/entities/collecting.h"

#include "commands/command_test.h"
#include "model/player/entities/monster.h"
#include "model/rules/coins.h"
#include "model/rules/entities.h"

namespace quav {
namespace {

using enum ValidationCode;

TEST_F(CommandTest, CollectingPaysWhatAMonsterHasMade) {
  const auto hour = [this] { pass(3600'000); };
  run({
      {"at once", {}, command<GameEntityCollect>(pipfrond), NO_ITEMS_FOUND},
      {"after an hour", hour, command<GameEntityCollect>(pipfrond),
       "item 4: 250 -> 260; order 7 quest timer start: 1704121200000 -> 1704124800000"},
      {"with coins put aside", [&] { hour(), entity<Monster>(pipfrond)->cacheCoins(5); },
       command<GameEntityCollect>(pipfrond),
       "item 4: 250 -> 265; monster 7 cached_coins: 5 -> 0; order 7 quest timer start: 1704121200000 -> "
       "1704124800000"},
      {"a day's coins at most, with those put aside",
       [&] { pass(24 * 3600'000), entity<Monster>(pipfrond)->cacheCoins(5); },
       command<GameEntityCollect>(pipfrond),
       "item 4: 250 -> 466; monster 7 cached_coins: 5 -> 0; order 7 quest timer start: 1704121200000 -> "
       "1704207600000"},
      {"a building", hour, command<GameEntityCollect>(1), INCORRECT_OBJECT_TYPE},
      {"nobody", hour, command<GameEntityCollect>(-1), INCORRECT_OBJECT_TYPE},
      {"in storage", [&] { hour(), player().placeInStorage(entity(pipfrond)); },
       command<GameEntityCollect>(pipfrond), INCORRECT_OBJECT_TYPE},
      {"without an order", [&] { hour(), player().removeOrder(pipfrond); },
       command<GameEntityCollect>(pipfrond), NO_ITEMS_FOUND},
      {"when kinds shared a timer, within the hour", [&] { hour(), game().staticDataVersion = 14343; },
       command<GameEntityCollect>(pipfrond), NO_ITEMS_FOUND},
      {"when kinds shared a timer, after two days",
       [&] { pass(48 * 3600'000), game().staticDataVersion = 14343; }, command<GameEntityCollect>(pipfrond),
       "item 4: 250 -> 259; order 7 quest timer start: 1704121200000 -> 1704294000000"},
  });
}

TEST_F(CommandTest, WhatAMonsterLikesChangesWhatItMakes) {
  const auto hour = [this] { pass(3600'000); };
  run({
      {"a second of the same kind", hour, command<GameEntityUpdateLikedItem>(pipfrond, tree, true),
       "monster 7 likes 1: none -> 400"},
      {"the only one goes", hour, command<GameEntityUpdateLikedItem>(pipfrond, tree, false),
       "monster 7 cached_coins: 0 -> 10; monster 7 likes 0: 400 -> none; order 7 quest timer start: "
       "1704121200000 -> 1704124800000"},
      {"the others of its kind keep theirs",
       [=] {
         const auto twin = createMonster(player(), *entity(pipfrond)->staticData, 1, homeIsland);
         twin->internalSetPosition(homeIsland, 1, 0, 0, false);
         player().addInstanceItem(twin);
         hour();
       },
       command<GameEntityUpdateLikedItem>(pipfrond, tree, false),
       "monster 19 likes 0: none -> 400; monster 7 cached_coins: 0 -> 10; monster 7 likes 0: 400 -> none; "
       "order 7 quest timer start: 1704121200000 -> 1704124800000"},
      {"what is put aside already counts once", [=] { hour(), entity<Monster>(pipfrond)->cacheCoins(5); },
       command<GameEntityUpdateLikedItem>(pipfrond, tree, false),
       "monster 7 cached_coins: 5 -> 15; monster 7 likes 0: 400 -> none; order 7 quest timer start: "
       "1704121200000 -> 1704124800000"},
      {"of no interest", hour, command<GameEntityUpdateLikedItem>(bombu, tree, true), NO_ITEMS_FOUND},
      {"gone", hour, command<GameEntityUpdateLikedItem>(pipfrond, -1, true), INCORRECT_OBJECT_TYPE},
      {"no monster", hour, command<GameEntityUpdateLikedItem>(tree, tree, true), INCORRECT_OBJECT_TYPE},
  });
}

}  // namespace
}  // namespace quav
