#include "commands/entities/settings.h"

#include "commands/command_test.h"
#include "commands/entities/favorites.h"

namespace quav {
namespace {

using enum ValidationCode;

TEST_F(CommandTest, AnythingCanBeMutedOrHaveAVolume) {
  run({
      {"silent", {}, command<GameEntityMute>(pipfrond, 1, false), "monster 7 muted: false -> true"},
      {"heard already", {}, command<GameEntityMute>(pipfrond, 0, false), LIMIT_EXCEEDED},
      {"quieter", {}, command<GameEntityMute>(tree, 40, true), "decoration 9 volume: 100 -> 40"},
      {"as loud as before", {}, command<GameEntityMute>(tree, 100, true), LIMIT_EXCEEDED},
      {"quieter, as it was said once",
       {},
       command<GameEntityMute>(tree, -40, false),
       "decoration 9 volume: 100 -> 40"},
      {"nobody", {}, command<GameEntityMute>(nobody, 1, false), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(CommandTest, MonstersGetNames) {
  using Name = std::optional<std::string>;
  const auto quest = [] { listen(QuestEventName::MONSTER_RENAME, 0); };
  const auto oldClient = [=] { quest(), game().clientVersion = 8928; };
  run({
      {"a chosen one", quest, command<GameEntityRename>(pipfrond, Name("Tum")),
       "monster 7 name: \"\" -> \"Tum\"; quest -36 log count: 0 -> 1"},
      {"a drawn one", quest, command<GameEntityRename>(pipfrond, Name()),
       "inventory myGlobalRNG drawn; monster 7 name: \"\" -> \"Fern\""},
      {"a drawn one, as old clients say it", oldClient, command<GameEntityRename>(pipfrond, Name("Fern")),
       "inventory myGlobalRNG drawn; monster 7 name: \"\" -> \"Fern\""},
      {"no monster", {}, command<GameEntityRename>(tree, Name("Fern")), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(CommandTest, CostumesAreUnlockedAndWorn) {
  const auto holdingOne = [] { player().inventory.internalSetItem({100, 1}); };
  run({
      {"worn",
       {},
       command<GameEntityCostumeChange>(pipfrond, true),
       "monster 7 costume_equipped: false -> true"},
      {"not worn anyway", {}, command<GameEntityCostumeChange>(pipfrond, false), REQUIREMENTS_NOT_MET},
      {"a tree's", {}, command<GameEntityCostumeChange>(tree, true), INCORRECT_OBJECT_TYPE},
      {"unlocked", holdingOne, command<GameEntityUnlockCostume>(pipfrond, 100, true),
       "item 100: 1 -> none; monster 7 costume: 0 -> 1"},
      {"without the item", {}, command<GameEntityUnlockCostume>(pipfrond, 100, true), NO_ITEMS_FOUND},
      {"unlocked before", [&] { holdingOne(), entity<Monster>(pipfrond)->unlockCostume(); },
       command<GameEntityUnlockCostume>(pipfrond, 100, true), REQUIREMENTS_NOT_MET},
      {"before there were costumes", [&] { holdingOne(), game().staticDataVersion = 17297; },
       command<GameEntityUnlockCostume>(pipfrond, 100, true), NO_ITEMS_FOUND},
  });
}

TEST_F(CommandTest, FavoritesArePickedAndDrawn) {
  const auto picked = [](std::int32_t id, std::int64_t secondsLeft) {
    EventTimer lockout;
    ServerTime end = game().getTime();
    end.addSeconds(secondsLeft);
    lockout.start = ServerTime(1);
    lockout.end = end;
    entity<Monster>(id)->favoriteMonster();
    entity<Monster>(id)->favoriteLockout = lockout;
  };
  run({
      {"picked",
       {},
       command<GameEntityFavorite>(pipfrond, true),
       "monster 7 favorite: false -> true; monster 7 favorite_lockout end: none -> 1704207600000; "
       "monster 7 favorite_lockout start: none -> 1704121200000"},
      {"one too many", [=] { picked(bombu, 60); }, command<GameEntityFavorite>(pipfrond, true),
       LIMIT_EXCEEDED},
      {"dropped too soon", [=] { picked(bombu, 60); }, command<GameEntityFavorite>(bombu, false),
       INVALID_TIME},
      {"dropped", [=] { picked(bombu, -60); }, command<GameEntityFavorite>(bombu, false),
       "monster 8 favorite: true -> false; monster 8 favorite_lockout end: 1704121140000 -> none; "
       "monster 8 favorite_lockout start: 1 -> none"},
      {"no monster", {}, command<GameEntityFavorite>(tree, true), INCORRECT_OBJECT_TYPE},
      {"drawn", [] { entity(1)->setLevel(2); }, command<GameEntityRefreshFavorite>(0),
       "monster 7 favorite: false -> true; quests questRNG drawn"},
      {"drawn in place of one", [=] { entity(1)->setLevel(2), picked(bombu, -60); },
       command<GameEntityRefreshFavorite>(bombu),
       "monster 7 favorite: false -> true; monster 8 favorite: true -> false; monster 8 favorite_lockout "
       "end: 1704121140000 -> none; "
       "monster 8 favorite_lockout start: 1 -> none"},
      {"drawn in place of nobody", {}, command<GameEntityRefreshFavorite>(999), NO_ITEMS_FOUND},
  });
}

}  // namespace
}  // namespace quav
