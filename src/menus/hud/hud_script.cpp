#include "menus/hud/hud_script.h"

#include <utility>

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/panel.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/context/context_bar_script.h"
#include "menus/context/contextbar_functions.h"
#include "menus/hud/counter_label.h"
#include "menus/hud/hud_display.h"
#include "menus/hud/hud_sale_sticker.h"
#include "menus/hud/hud_widgets.h"
#include "menus/hud/level_display.h"
#include "menus/hud/vault_status_script.h"
#include "menus/links/deeplink_handler.h"
#include "menus/purchases/iap_handler.h"
#include "model/catalogue/selection_context_static.h"
#include "ui/core/ui_manager.h"

namespace quav {

void HUDScript::describe(TypeBuilder<HUDScript>& type) {
  type.base<Component>();
  type.fields<&HUDScript::viewModeTogglable, &HUDScript::friendHUDTogglable, &HUDScript::currencyToggleable,
              &HUDScript::zodiacHUDTogglable, &HUDScript::storageModeTogglable, &HUDScript::purchaseButtons_,
              &HUDScript::viewSelectionContext_, &HUDScript::progressBarTemplate,
              &HUDScript::unlockLevelTooltipTemplate, &HUDScript::entityStaticInfoWidgetTemplate,
              &HUDScript::collectedItemTemplate_, &HUDScript::coinTrailParticles_,
              &HUDScript::diamondTrailParticles_, &HUDScript::favoriteParticles_,
              &HUDScript::costumeParticles_, &HUDScript::saleBanners_>();
  type.needs<&HUDScript::contextbar_, &HUDScript::level, &HUDScript::UIWorldElementRoot,
             &HUDScript::coinsLabel_, &HUDScript::diamondLabel_, &HUDScript::vaultStatus_,
             &HUDScript::viewModeButton_, &HUDScript::sideBar_, &HUDScript::leftMenuBar_,
             &HUDScript::saleSticker_, &HUDScript::collectedItemRoot_>();
  type.operation("FocusOn", &HUDScript::FocusOn);
  type.operation("ShowCoinIAP", &HUDScript::ShowCoinIAP);
  type.operation("ShowDiamondIAP", &HUDScript::ShowDiamondIAP);
}

void HUDScript::OnCreated() {
  for (std::size_t i = 0; i < enumNames(HudFeature{}).size(); ++i) {
    ShowFeature(static_cast<HudFeature>(i), false);
  }
  ShowViewModeButton(false);
  SetIAPEnabled(false);
  if (const auto manager = UIManager::Instance()) manager->hud = *this;
  HudPort::install(display_ = makeHudDisplay(*this));
  IAPHandler::install();
}

void HUDScript::OnStarted() {
  if (SceneObject* panel = object().parent()) object().require<Panel>().anchorTo(*panel);
  SetLeftMenuButtonsClickable(false);
  GameStateManager::Instance().IslandLoadComplete.subscribe(this, &HUDScript::islandLoaded);
  if (const auto manager = UIManager::Instance()) {
    manager->MenuPushed.subscribe(this, [this, manager](const std::string& menuName) {
      if (manager->ActiveMenus() == 0) return;
      overlay.fade(false, menuName);
      sideBar_->Toggle(false);
    });
    manager->MenuPopped.subscribe(this, [this, manager] {
      if (manager->ActiveMenus() > 0 || ViewModeEnabled()) return;
      overlay.fade(true, "");
      if (!GameServerState::Instance().isVisiting()) sideBar_->Toggle(true);
    });
  }
  DeeplinkHandler::Instance()->touch();  // a link may have started the game
}

void HUDScript::OnDestroyed() { HudPort::uninstall(*display_); }

void HUDScript::OnFrame() {
  if (std::exchange(repositionMenu_, false)) {
    leftMenuBar_->reposition();
    const auto& grid = GameStateManager::Instance().grid;
    SetLeftMenuButtonsClickable(!grid || !grid->MovingEntity);
  }
}

void HUDScript::islandLoaded() {
  if (!SelectedEntity()) contextbar_->ShowDefault();  // a finger may have been faster
}

}  // namespace quav
