#include "island/island_scene.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "client/sign_in/vyk_auth.h"
#include "commands/account/profile.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "foundation/content/global_lookup_manager.h"
#include "island/game_state_manager.h"
#include "model/catalogue/all_data.h"
#include "model/player/player_state.h"
#include "ui/core/ui_manager.h"

namespace quav {
void IslandScene::describe(TypeBuilder<IslandScene>& type) { type.base<Component>(); }

void IslandScene::OnStarted() { startRoutine(begin()); }

void IslandScene::OnLateFrame() {
  if (GameServerState::InstanceExists() && GameServerState::Instance().staticData) {
    GameServerState::Instance().update();
  }
}

// The device's own account, or a new one.
Routine<> IslandScene::signIn() {
  const Ref<VykAuth> account = VykAuth::Instance();
  if (account->hasSaveData()) {
    account->silentLogin();
  } else {
    account->login();
  }
  co_await until([account] { return account && account->IsLoggedIn(); });
}

Routine<> IslandScene::begin() {
  GameServerState& game = GameServerState::Instance();
  game.setClock(engine().clock());
  const Ref<GlobalLookupManager> content = GlobalLookupManager::Instance();
  co_await content->Startup();
  co_await content->UpdateDLC(content->localVersion, "");
  if (!GameServerState::disableServer) co_await signIn();
  game.Init();
  co_await AllData::PerformLoad(ObjectRef<AllData>(AllData::SettingsAssetPath));
  co_await until([&game] { return game.ready(); });
  // Whoever comes this way need not be shown around.
  if (!game.activePlayer->info.tutorialComplete) game.tryCommand(game.command<ServerTutorialComplete>());
  GameStateManager& manager = GameStateManager::Instance();
  co_await manager.LoadBase();
  if (const auto menus = UIManager::Instance()) menus->ClearPreloadedTemplates();
  manager.LoadIsland(0, true);
}

}  // namespace quav
