#pragma once

#include <memory>

namespace quav {

class PlayerState;
class ServerTime;

// Bring saved quests in line with the current catalogue; true when that changed anything.
bool validateAchievements(const std::shared_ptr<PlayerState>& player);
bool validateQuests(const std::shared_ptr<PlayerState>& player, ServerTime when);

}  // namespace quav
