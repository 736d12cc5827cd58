#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "client/game_server_state.h"
#include "model/game/server_command.h"

namespace quav {

class SceneObject;

// The one road for what the player does on purpose: with the best offer, if it is allowed; a refusal is told
// in the player's words, and what comes and goes is shown on the HUD.
//
//   act<GameEntityFavorite>({}, monster.instanceId, true);
//   if (const auto done = act<GameCraftQueueCollect>({.source = &object()}, structure.instanceId, 0)) {
//     ... done.rewards ...
//   }
struct ActionOptions {
  // From which the rewards fly; without one they only count. It may go while the player answers.
  Ref<SceneObject> source{};
  // Whose price or reward the player has seen: its offer holds, or nothing happens. Otherwise the best one.
  std::shared_ptr<const ServerCommand> promised{};
  bool showsError = true;
  bool showsGains = true;
  bool showsQuantities = true;    // beside what flies
  bool rewardsComeLater = false;  // when a structure is done: until then only the costs are shown
  // What `buyMissingMaterials` asks, with the price in it.
  const char* purchaseText = "CONFIRMATION_BUY_MISSING_MATERIALS";
  // For refusals that have words of their own; says whether it has told the player.
  std::function<bool(ValidationCode)> refused{};
};

struct ActionResult {
  ValidationCode code = ValidationCode::SUCCESS;
  std::shared_ptr<ServerCommand> command{};
  InventoryEntityList rewards{}, costs{};
  explicit operator bool() const { return code == ValidationCode::SUCCESS; }
};

ActionResult act(const std::shared_ptr<ServerCommand>& command, const ActionOptions& options = {});

template <class Command, class... Fields>
ActionResult act(const ActionOptions& options, const Fields&... fields) {
  return act(GameServerState::Instance().command<Command>(fields...), options);
}

// Says why not, as everybody does: "ERROR_" and the code, with an error's sound; when money is missing it can
// be bought.
void tellRefusal(ValidationCode code, ServerCommand& command);
// For `refused`, where the player is told which level it takes.
bool tellRequiredLevel(ValidationCode code, std::int32_t level);
void playErrorSound();  // for refusals that are told in other words

}  // namespace quav
