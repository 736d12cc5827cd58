#include "model/catalogue/game_static_state.h"

#include "model/catalogue/entity_static.h"

namespace quav {

GameStaticState::GameStaticState() = default;
GameStaticState::~GameStaticState() = default;

void GameStaticState::registerItem(std::shared_ptr<EntityStatic> entry) {
  items[entry->getDatabaseID()] = std::move(entry);
}

void GameStaticState::registerItemLoose(std::shared_ptr<EntityStatic> entry) {
  items.try_emplace(entry->getDatabaseID(), std::move(entry));
}

void GameStaticState::addEntity(std::shared_ptr<EntityStatic> entry) {
  const std::int32_t id = entry->getDatabaseID();
  if (!items.try_emplace(id, std::move(entry)).second) {
    throw ArgumentError("two catalogue entries have the id " + std::to_string(id));
  }
}

EntityStatic* GameStaticState::getItemByID(std::int32_t databaseId) const {
  const auto found = items.find(databaseId);
  return found == items.end() ? nullptr : found->second.get();
}

}  // namespace quav
