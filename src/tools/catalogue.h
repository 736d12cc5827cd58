#pragma once

#include "base/error.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "model/catalogue/all_data.h"

namespace quav {

// The game's catalogue alone, for tools that neither draw nor play sounds.
inline void loadCatalogue(Engine& engine) {
  registerCatalogueKinds(engine.assets().kinds());
  Log::setPrinted(false);  // much of the content is for those who see and hear it
  const auto data = engine.assets().find<AllData>(AllData::SettingsAssetPath);
  Log::setPrinted(true);
  if (!data) throw NotFoundError("there is no catalogue in the content");
  AllData::SetInstance(data);
  GameServerState& game = GameServerState::Instance();
  game.gatherStaticData(game.getStaticDataVersion());
}

}  // namespace quav
