#pragma once

#include "base/error.h"
#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/assets/plain_assets.h"
#include "engine/engine.h"
#include "foundation/content/lookup_data.h"
#include "model/catalogue/all_data.h"

namespace quav {

// That of the content, in which all is there that the next release brings.
inline int latestVersion(Engine& engine) {
  Bundle master(readFile(engine.options().content / masterBundle), engine.assets().kinds(), engine.assets());
  return cut32(master.load<DataAsset>(lookupDataPath)->value().table()["version"].integer());
}

// The game's catalogue alone, as the game itself reads it, for tools that neither draw nor play sounds.
inline void loadCatalogue(Engine& engine) {
  registerCatalogueKinds(engine.assets().kinds());
  Log::setPrinted(false);  // much of the content is for those who see and hear it
  const auto data = engine.assets().find<AllData>(AllData::SettingsAssetPath);
  Log::setPrinted(true);
  if (!data) throw NotFoundError("there is no catalogue in the content");
  AllData::SetInstance(data);
  GameServerState::Instance().gatherStaticData(latestVersion(engine));
}

}  // namespace quav
