#pragma once

#include "model/game/server_command.h"

namespace quav {

class Monster;

// Favourite monsters reward the player better. Some the player picks, and has to keep for a while; others are
// drawn.

struct GameEntityFavorite : Command<1110, "entity_favorite", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, favorite); }
  void ownKeys(JsonKeys& json) override { json.key("monster_favorite", favorite); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  static bool CanFavoriteMonster(const Monster& monster);  // while the player may pick another one
  bool CanUnfavoriteMonster(const Monster& monster) const;

  bool favorite = false;
};

// Draws new favourites for all free places, after the one that is named has left its own; 0 names none.
struct GameEntityRefreshFavorite : Command<1111, "refresh_favorite", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

}  // namespace quav
