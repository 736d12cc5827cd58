#pragma once

namespace quav {

class CommandRegistry;

// Makes every command of the game known by its number.
void addCommands(CommandRegistry& registry);

// --- one table for each folder, which stands in its commands.cpp
void addAccountCommands(CommandRegistry& registry);   // sessions, profile, codes
void addPurchaseCommands(CommandRegistry& registry);  // purchases, coupons, rewards of advertisements
void addInventoryCommands(CommandRegistry& registry);
void addMarketCommands(CommandRegistry& registry);
void addStarChartCommands(CommandRegistry& registry);
void addFriendCommands(CommandRegistry& registry);  // friends, leaderboards, votes
void addMailCommands(CommandRegistry& registry);
void addEntityCommands(CommandRegistry& registry);
void addIslandCommands(CommandRegistry& registry);
void addStructureCommands(CommandRegistry& registry);
void addBreedingCommands(CommandRegistry& registry);
void addCraftingCommands(CommandRegistry& registry);
void addExploringCommands(CommandRegistry& registry);  // cave, well, deconstructor, rift, teleports, crystals
void addOrderCommands(CommandRegistry& registry);
void addQuestCommands(CommandRegistry& registry);

}  // namespace quav
