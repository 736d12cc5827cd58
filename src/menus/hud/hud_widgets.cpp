#include "menus/hud/hud_widgets.h"

#include "client/game_server_state.h"
#include "client/sign_in/auth_client_plugin.h"
#include "client/sign_in/gp_manager.h"
#include "engine/engine.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/pointer.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/hud/hud_script.h"
#include "ui/core/ui_manager.h"

namespace quav {

// --- UIViewModeHelper

void UIViewModeHelper::describe(TypeBuilder<UIViewModeHelper>& type) {
  type.base<Component>();
  type.fields<&UIViewModeHelper::direction_>();
}

void UIViewModeHelper::Toggle(bool shown) {
  if (!object().isActive()) return;
  auto& tween = object().require<TweenPosition>();
  if (tween.factor() == 0) {
    tween.from = object().transform().position();
    tween.to = tween.from + wayOut();
  }
  tween.play(!shown);
  OnShow(shown);
}

// As much as there is now to be seen has to leave.
Vec3 UIViewModeHelper::wayOut() const {
  const auto manager = UIManager::Instance();
  const Widget* screen = manager ? manager->object().get<Widget>() : nullptr;
  if (!screen) return Vec3(0);
  SceneObject* const self[] = {&object()};
  const Rect room = screen->boundsIn(object()), own = Widget::boundsOf(self, object());
  constexpr float notch = 80;  // the screen may go on beyond the safe area
  switch (direction_) {
    case SlideDirection::UP:
      return {0, room.top() - own.y + notch, 0};
    case SlideDirection::DOWN:
      return {0, room.y - own.top() - notch, 0};
    case SlideDirection::LEFT:
      return {room.x - own.right() - notch, 0, 0};
    case SlideDirection::RIGHT:
      return {room.right() - own.x + notch, 0, 0};
  }
  return Vec3(0);
}

// --- PiggybankSticker

void PiggybankSticker::describe(TypeBuilder<PiggybankSticker>& type) {
  type.base<Component>();
  type.needs<&PiggybankSticker::coinLabel_>();
  type.operation("CollectAllCoins", &PiggybankSticker::CollectAllCoins);
}

void PiggybankSticker::OnStarted() {
  helper_ = object().require<UIViewModeHelper>();
  helper_->OnShow.subscribe(this, [this](bool shown) { isShown_ = shown; });
  helper_->Toggle(false);
}

void PiggybankSticker::OnFrame() {
  const auto& grid = GameStateManager::Instance().grid;
  const auto manager = UIManager::Instance();
  if (!manager || !manager->hud) return;
  if (grid && engine().time() >= nextCount_) {
    nextCount_ = engine().time() + 1;  // a thousand monsters take their time
    total_ = grid->TotalCollectableCoinsFromGrid();
    coinLabel_->setText(std::to_string(total_));
  }
  const bool shown = grid && !grid->SelectedEntity && total_ > 0 && manager->ActiveMenus() == 0 &&
                     !manager->hud->ViewModeEnabled();
  if (shown != isShown_) helper_->Toggle(shown);
}

void PiggybankSticker::CollectAllCoins() {
  if (const auto& grid = GameStateManager::Instance().grid) grid->CollectAllCoinsFromGrid();
  nextCount_ = 0;
}

// --- ViewModeButton

void ViewModeButton::describe(TypeBuilder<ViewModeButton>& type) {
  type.base<Component>();
  type.fields<&ViewModeButton::viewModeOn_, &ViewModeButton::viewModeOff_>();
  type.needs<&ViewModeButton::icon_>();
  type.operation("OnClick", &ViewModeButton::OnClick);
}

void ViewModeButton::OnClick() {
  const auto manager = UIManager::Instance();
  if (!manager || !manager->hud) return;
  engine().pointer().endClick();
  if (backKeyIsFree()) {
    AndroidInputRouter& router = AndroidInputRouter::Instance();
    viewModeEnabled_ ? router.Unregister(*this) : router.Register(*this);
  }
  manager->hud->SetViewModeEnabled(!viewModeEnabled_, true);
  manager->hud->HudButtonPressed();
}

// A journey may have ended it before.
void ViewModeButton::AndroidBackPressed() {
  viewModeEnabled_ ? OnClick() : AndroidInputRouter::Instance().PassOn(*this);
}

void ViewModeButton::OnViewModeChange(bool enabled) {
  viewModeEnabled_ = enabled;
  icon_->setSprite(enabled ? viewModeOn_ : viewModeOff_);
}

// --- GooglePlayHUDButton

void GooglePlayHUDButton::describe(TypeBuilder<GooglePlayHUDButton>& type) {
  type.base<Component>();
  type.operation("OnClick", &GooglePlayHUDButton::OnClick);
}

void GooglePlayHUDButton::OnStarted() {
  if (GameServerState::disableServer) return;  // nobody signs in
  constexpr std::int32_t oldestChild = 12;
  const auto login = AuthClientPlugin::Instance()->LastLogin();
  if (login && login->consentAge <= oldestChild) object().destroy();
}

void GooglePlayHUDButton::OnClick() {
  const auto manager = UIManager::Instance();
  manager->blockAdsOnFocus = true;
  const auto games = GPManager::Instance();
  if (!games->IsAuthenticated()) games->authenticate();
  if (games->showAchievements()) return;
  // The device shows none: the game's own list has them too.
  manager->PopAll();
  auto* goals = manager->PushMenu<GoalMenuScript>("menu_goals");
  if (!goals) return;
  goals->Init();
  goals->ViewAchievements();
}

}  // namespace quav
