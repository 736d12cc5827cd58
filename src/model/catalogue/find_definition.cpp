#include "model/catalogue/db_ref.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/game_server_state_base.h"
#include "model/rules/coupons.h"

namespace quav {
namespace {

// Without a catalogue nothing is found.
template <class T>
const T* find(T* (GameStaticState::*lookUp)(std::int32_t) const, std::int32_t id) {
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  return catalogue ? (catalogue->*lookUp)(id) : nullptr;
}

}  // namespace

template <>
const EntityStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::getItemByID, id);
}
template <>
const IslandStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::island, id);
}
template <>
const LootTableStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::lootTable, id);
}
template <>
const MonsterGene* findDefinition(std::int32_t id) {
  return find(&GameStaticState::gene, id);
}
template <>
const MonsterStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::monster, id);
}
template <>
const Offer* findDefinition(std::int32_t id) {
  return &getCoupon(id);
}
template <>
const RecipeStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::recipe, id);
}
template <>
const SpinnerBoardStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::spinnerBoard, id);
}
template <>
const StructureStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::structure, id);
}
template <>
const TimeStampStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::timeStamp, id);
}
template <>
const TokenStatic* findDefinition(std::int32_t id) {
  return find(&GameStaticState::token, id);
}
template <>
const XPTable* findDefinition(std::int32_t id) {
  return find(&GameStaticState::xpTable, id);
}

}  // namespace quav
