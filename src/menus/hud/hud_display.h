#pragma once

namespace quav {

// From now on the island shows around itself what the HUD has for it.
void installHudDisplay();

}  // namespace quav
