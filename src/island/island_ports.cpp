#include "island/island_ports.h"

#include <optional>

#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/transitions.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/context_static.h"
#include "model/ports/world_port.h"
#include "services/ads/ad_network_manager.h"
#include "services/ads/ad_support.h"
#include "ui/core/hud_port.h"
#include "ui/core/input_lock.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

class IslandWorld final : public WorldPort {
 public:
  void SyncUI() override { GameStateManager::Instance().SyncUI(true); }
  void SyncPlayerState() override { GameStateManager::Instance().SyncPlayerState(); }
  void SetInputEnabled(bool enabled) override {
    lock_.reset();
    if (!enabled) lock_.emplace();
  }
  std::shared_ptr<void> holdTouches() override { return std::make_shared<InputLock>(); }
  void LoadIsland(std::int32_t islandId, bool showContextAfter) override {
    GameStateManager::Instance().LoadIsland(islandId, showContextAfter);
  }
  void transition(const std::function<void()>& covered, const std::function<void()>& completed) override {
    IslandTransition ripple{.isReady = [] { return !GameStateManager::Instance().isComing(); },
                            .OnScreenObscured = covered,
                            .OnTransitionComplete = completed};
    if (const auto menus = UIManager::Instance()) ripple.duration = menus->islandTransitionDuration;
    ripple.start(Engine::current().scene());
  }

 private:
  std::optional<InputLock> lock_;
};

class IslandSurroundings final : public MenuSurroundings {
 public:
  std::int32_t currentIsland() const override { return GameStateManager::Instance().GetCurrentIslandId(); }
  bool deselect(SceneObject& view) override {
    const Ref<Grid>& grid = GameStateManager::Instance().grid;
    if (!grid || !grid->SelectedEntity || &grid->SelectedEntity->object() != &view) return false;
    grid->DeselectEntity();
    return true;
  }
  void menuClosedByHand(SceneObject& view) override {
    const auto* entity = view.get<UIGameEntity>();
    if (entity && !entity->HasMenu() && entity->grid && !entity->grid->MovingEntity) deselect(view);
  }
  bool hasAd(const std::string& placement) const override { return AdNetworkManager::ads().has(placement); }
  void showAd(const std::string& placement, const std::function<void(bool earned)>& shown) override {
    AdSupport::Instance()->show(placement, [shown](AdSupport::Ending ending) {
      if (shown) shown(ending == AdSupport::Ending::earned);
    });
  }
};

void tellTouch() { MenuSurroundings::current().touchPassed(); }
void tellZoom() { MenuSurroundings::current().zoomed(); }

}  // namespace

void installIslandPorts() {
  WorldPort::install(std::make_shared<IslandWorld>());
  MenuSurroundings::install(std::make_shared<IslandSurroundings>());
  AudioManager::AskAmbienceMuted(
      [] { return GameServerState::InstanceExists() && playerOptions().muteAmbience; });
}

void connectMenus(CameraScroller& camera, Grid& grid) {
  camera.CameraTapped.subscribe(tellTouch);
  camera.CameraDragged.subscribe(tellTouch);
  camera.CameraZoomed.subscribe(tellZoom);
  grid.GridObjectSelected.subscribe(tellTouch);
}

}  // namespace quav
