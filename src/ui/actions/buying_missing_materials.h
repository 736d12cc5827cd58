#pragma once

#include <memory>

#include "engine/scene/routine.h"
#include "ui/actions/player_action.h"

namespace quav {

class ConfirmationScript;
struct GameDiamondsBuyMissing;

// Whether anything but coins and diamonds goes into it.
bool takesMaterials(ServerCommand& command);

// After a refusal with REQUIREMENTS_NOT_MET: offers to buy for diamonds what the player lacks, and does both.
// Where only money is missing it shows the way to some instead. Without a yes the refusal stays.
//
//   ActionResult done = act(command, {.refused = isMissingSomething});
//   if (isMissingSomething(done.code)) done = co_await buyMissingMaterials(command, options);
// The player may think for long, and it is done as of then, unless it has a time of its own.
Routine<ActionResult> buyMissingMaterials(std::shared_ptr<ServerCommand> command, ActionOptions options = {},
                                          bool keepsTime = false);

// Its question alone, for who does the rest otherwise: the price stands on the button that says yes. None
// without menus.
Ref<ConfirmationScript> askToBuyMissing(const char* question, GameDiamondsBuyMissing& purchase);

inline bool isMissingSomething(ValidationCode code) { return code == ValidationCode::REQUIREMENTS_NOT_MET; }

}  // namespace quav
