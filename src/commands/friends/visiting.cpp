#include "commands/friends/visiting.h"

#include "base/log.h"
#include "base/numbers.h"
#include "model/catalogue/islands/island_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/last_viewed.h"
#include "model/game/metrics_data.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/ports/world_port.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/versions.h"

namespace quav {

// --- GameVisitFriend

ValidationCode GameVisitFriend::checkValidity(PlayerState& player) {
  const bool isAnybody = friendUserId.empty();  // as the player's own id is without a server
  if (!isAnybody && friendUserId == player.info.userId) return ValidationCode::INVALID_FRIEND_CODE;
  const std::int32_t definitionId = islandId < 0 ? wrappingSubtract(0, islandId) : islandId;
  return findDefinition<IslandStatic>(definitionId) ? ValidationCode::SUCCESS
                                                    : ValidationCode::INVALID_ISLAND;
}

// --- ResponseVisitFriend

void ResponseVisitFriend::ownKeys(JsonKeys& json) {
  constexpr const char* stateKey = "friend_state";
  if (json.writing() && visited) json.writing()->add(stateKey, visited->toVisitJson());
  if (json.reading() && json.reading()->containsKey(stateKey)) {
    try {
      visited = std::make_shared<PlayerState>(getClientVersion(), json.reading()->getJsonObject(stateKey));
    } catch (const Error&) {
      Log::currentException("reading a friend's island");  // whoever is on the way there must hear of it
    }
  }
  json.key("island", islandId);
  json.key("friend_visit_result", result);
}

JsonObject ResponseVisitFriend::toMetrics() const {
  ResponseVisitFriend facts = *this;
  facts.visited.reset();
  return facts.toJson();
}

void ResponseVisitFriend::internalProcess(PlayerState& player, MetricsData& metrics) {
  // Nothing could be seen of a friend without islands, not even the way home.
  const bool isWelcome = result == RESULT_SUCCESS && visited && !visited->getIslands().empty();
  if (isWelcome) {
    triggerEvent(player, {{QuestEventName::VISIT_ISLAND, 0}});
    metrics.add("friend_info", visited->info.toJson(false));
  }
  if (!GameServerStateBase::isForFrontEnd) return;
  std::int32_t& givenUp = GameServerStateBase::Instance().lastViewed->visitsGivenUp;
  if (givenUp > 0) {
    --givenUp;
  } else {
    isWelcome ? travel() : tellWhyNot();
  }
}

void ResponseVisitFriend::travel() const {
  WorldPort& world = WorldPort::current();
  const auto arrive = [game = Ref(&GameServerStateBase::Instance()), visited = visited, islandId = islandId,
                       &world] {
    if (!game) return;  // a reset came first
    game->uiPlayer->hiddenObjectState.RemoveAllCrystals();
    InterfacePort::current().closeAllMenus();  // which the player may have opened on the way
    game->uiPlayer = visited;
    game->visitUpdate(true);
    world.LoadIsland(islandId, true);
    game->updateFrameTime(game->internalNowServerTime());
    world.SyncUI();
    world.SetInputEnabled(false);
  };
  world.transition(arrive, [] { WorldPort::current().SetInputEnabled(true); });
}

void ResponseVisitFriend::tellWhyNot() const {
  if (result > RESULT_NOT_AVAILABLE) return;
  const char* text = result == RESULT_VERSION_FAILURE ? "INCOMPATIBLE_VERSION"
                     : result == RESULT_NOT_AVAILABLE ? "FRIEND_VISIT_EMPTY"
                                                      : "FRIEND_VISIT_ERROR";
  InterfacePort::current().DisplayNotification(text, [] { InterfacePort::current().closeAllMenus(); });
}

}  // namespace quav
