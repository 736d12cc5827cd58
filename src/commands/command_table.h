#pragma once

namespace quav {

class CommandRegistry;

// Makes every command of the game known by its number.
void addCommands(CommandRegistry& registry);

}  // namespace quav
