#include "client/game_server_state.h"

#include "commands/framework/metrics_data.h"
#include "commands/framework/server_command.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/loot_table_static.h"
#include "model/catalogue/monster_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipe_static.h"
#include "model/catalogue/structure_static.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"

namespace quav {
namespace {

std::unique_ptr<GameServerState>& instance() {
  static std::unique_ptr<GameServerState> one;
  return one;
}

}  // namespace

GameServerState& GameServerState::Instance() {
  if (!instance()) instance().reset(new GameServerState);
  return *instance();
}

bool GameServerState::InstanceExists() { return instance() != nullptr; }
void GameServerState::Initialize() { instance().reset(); }

const Offer* GameServerState::getCoupon(int couponId) const {
  if (!couponList) return nullptr;
  const auto& coupons = couponList->coupons;
  auto found = coupons.find(couponId);
  const PlayerStateStatic* tuning = staticData ? staticData->getPlayerStaticState() : nullptr;
  if (found == coupons.end() && tuning) found = coupons.find(tuning->getDefaultOfferId());
  return found == coupons.end() ? nullptr : found->second.get();
}

std::int32_t GameServerState::getPlayerLevel() const { return uiPlayer ? uiPlayer->getLevel() : 1; }

void GameServerState::setupServerStateForNewPlayer(const std::shared_ptr<PlayerState>& player) {
  GameServerStateBase::setupServerStateForNewPlayer(player);
  player->info.setStaticDataVersion(getStaticDataVersion());
  player->info.setClientVersion(getClientVersion());
  player->info.setClientHash(getClientHash());
}

// Somebody has asked before whether the player may. Who has not still gets the command run, and a warning.
MetricsData& GameServerState::processGameCommandInternal(ServerCommand& command) {
  static MetricsData noMetrics;
  if (isForFrontEnd) {
    const ValidationCode code = command.valid(*activePlayer);
    if (code != ValidationCode::SUCCESS) {
      debugPrintWarningCommand(
          fmt::format("{} runs in spite of {}", command.commandName(), static_cast<int>(code)));
    }
  }
  command.executed = true;
  command.internalProcess(*activePlayer, noMetrics);
  return noMetrics;
}

void GameServerState::AllDataReady(int newStaticDataVersion) {
  staticDataVersion = newStaticDataVersion;
  staticData = GameStaticState::BuildFromDataRuntime();
  // Definitions find each other through the current catalogue, so it must be that first.
  staticData->checkVersionAvailability();
  staticData->hackItemLevelsFromRecipes();
}

std::vector<const MonsterStatic*> GameServerState::GetSortedChromaticMonsters(std::int32_t monsterId,
                                                                              bool fromLowToHigh) const {
  const auto* rift = dynamic_cast<const StructureStatic*>(staticData->getPlayerStaticState()->getRift());
  const LootTableStatic* chances = findRiftLootTable(findRiftRecipe(rift, monsterId));
  if (!chances) return {};
  std::vector<LootItemStatic> items = chances->getLootItems();
  std::erase_if(items, [](const LootItemStatic& item) { return item.probability == 0; });
  std::ranges::stable_sort(items, [=](const LootItemStatic& a, const LootItemStatic& b) {
    return fromLowToHigh ? a.probability < b.probability : a.probability > b.probability;
  });
  std::vector<const MonsterStatic*> monsters;
  for (const LootItemStatic& item : items) {
    const auto* recipe = dynamic_cast<const RecipeStatic*>(item.getEntity());
    if (const MonsterStatic* monster = recipe ? findRiftMonster(*recipe) : nullptr)
      monsters.push_back(monster);
  }
  return monsters;
}

const MonsterStatic* GameServerState::FindMostCommonMonster(std::int32_t monsterId) const {
  const auto monsters = GetSortedChromaticMonsters(monsterId, false);
  return monsters.empty() ? nullptr : monsters.front();
}

const MonsterStatic* GameServerState::FindMostRareMonster(std::int32_t monsterId) const {
  const auto monsters = GetSortedChromaticMonsters(monsterId, true);
  return monsters.empty() ? nullptr : monsters.front();
}

}  // namespace quav
