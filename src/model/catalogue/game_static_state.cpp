#include "model/catalogue/game_static_state.h"

#include <fmt/format.h>

#include "base/containers.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/coupon_list.h"

namespace quav {
namespace {

constexpr std::int32_t endOfUsualIds = 1 << 20;  // whatever ids a catalogue has, its index stays small

template <class T>
T* entryOfKind(const GameStaticState& catalogue, std::int32_t id) {
  EntityStatic* entry = catalogue.getItemByID(id);
  auto* wanted = dynamic_cast<T*>(entry);
  if (entry && !wanted) throw CastError(fmt::format("the catalogue entry {} is of another kind", id));
  return wanted;
}

}  // namespace

GameStaticState::~GameStaticState() {
  const auto keepAll = [](const auto& list) {
    for (const auto& definition : list) keepForEver(definition);
  };
  for (const auto& [id, item] : items_) keepForEver(item);
  for (const auto& [id, offer] : offers) keepForEver(offer);
  keepAll(recipes.GetList());
  keepAll(fragments.GetList());
  keepAll(islands.GetList());
  keepAll(quests.GetList());
  keepAll(achievements.GetList());
  keepAll(xpTables.GetList());
  keepAll(lootTables.GetList());
  keepAll(monsterGenes);
  keepAll(portraits.GetList());
  keepAll(spinnerBoards.GetList());
}

// --- building

void GameStaticState::registerItem(std::shared_ptr<EntityStatic> entry) {
  removeItem(entry->getDatabaseID());
  addEntity(std::move(entry));
}

void GameStaticState::registerItemLoose(std::shared_ptr<EntityStatic> entry) {
  if (!items_.contains(entry->getDatabaseID())) addEntity(std::move(entry));
}

void GameStaticState::addEntity(std::shared_ptr<EntityStatic> entry) {
  recipeIndex_.reset();
  const std::int32_t id = entry->getDatabaseID();
  EntityStatic* const added = entry.get();
  addNew(items_, "catalogue entries", id, std::move(entry));
  if (id < 0 || id >= endOfUsualIds) return;
  if (itemsById_.size() <= static_cast<std::size_t>(id)) itemsById_.resize(id + 1);
  itemsById_[id] = added;
}

void GameStaticState::addRecipe(std::shared_ptr<RecipeStatic> recipe) {
  recipeIndex_.reset();
  recipes.Add(std::move(recipe));
}
void GameStaticState::addIsland(std::shared_ptr<IslandStatic> island) { islands.Add(std::move(island)); }

void GameStaticState::removeItem(std::int32_t databaseId) {
  recipeIndex_.reset();
  if (static_cast<std::uint32_t>(databaseId) < itemsById_.size()) itemsById_[databaseId] = nullptr;
  if (auto removed = items_.extract(databaseId)) keepForEver(std::move(removed.mapped()));
}

void GameStaticState::removeRecipe(const std::shared_ptr<RecipeStatic>& recipe) {
  recipeIndex_.reset();
  keepForEver(recipe);
  recipes.Remove(recipe);
}

void GameStaticState::removeIsland(const std::shared_ptr<IslandStatic>& island) {
  keepForEver(island);
  std::erase_if(islandContainers, [&](const auto& look) { return look->IslandInfo == island; });
  islands.Remove(island);
}

// --- by id

EntityStatic* GameStaticState::findItem(std::int32_t id) const {
  const auto found = items_.find(id);
  return found == items_.end() ? token(id) : found->second.get();
}

TokenStatic* GameStaticState::token(std::int32_t staticId) const {
  const auto& coupons = GameServerStateBase::Instance().couponList;
  if (!coupons || staticId < 0) return nullptr;
  const auto found = coupons->tokens.find(staticId);
  return found == coupons->tokens.end() ? nullptr : found->second.get();
}

const TimeStampStatic* GameStaticState::timeStamp(std::int32_t staticId) const {
  if (staticId < 0) {
    static std::map<std::int32_t, TimeStampStatic> madeUp;
    return &madeUp.try_emplace(staticId, staticId).first->second;
  }
  const auto& coupons = GameServerStateBase::Instance().couponList;
  if (!coupons) return nullptr;
  const auto found = coupons->timeStamps.find(staticId);
  return found == coupons->timeStamps.end() ? nullptr : found->second.get();
}

StructureStatic* GameStaticState::structure(std::int32_t databaseId) const {
  return entryOfKind<StructureStatic>(*this, databaseId);
}
DecorationStatic* GameStaticState::decoration(std::int32_t databaseId) const {
  return entryOfKind<DecorationStatic>(*this, databaseId);
}
MonsterStatic* GameStaticState::monster(std::int32_t databaseId) const {
  return entryOfKind<MonsterStatic>(*this, databaseId);
}

MonsterGene* GameStaticState::gene(std::int32_t databaseId) const {
  for (const auto& gene : monsterGenes) {
    if (gene->getDatabaseID() == databaseId) return gene.get();
  }
  return nullptr;
}

}  // namespace quav
