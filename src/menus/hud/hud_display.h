#pragma once

#include <memory>

namespace quav {

class HUDScript;
class HudPort;

// What the island shows around itself, on this HUD.
std::shared_ptr<HudPort> makeHudDisplay(HUDScript& hud);

}  // namespace quav
