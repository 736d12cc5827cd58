#pragma once

namespace quav {

class CameraScroller;
class Grid;

// Lets the game's rules and the menus see the island that is shown.
void installIslandPorts();
// Menus hear when the player touches the island instead of them.
void connectMenus(CameraScroller& camera, Grid& grid);

}  // namespace quav
