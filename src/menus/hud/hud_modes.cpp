#include <vector>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "commands/quests/progress.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/hud_widgets.h"
#include "menus/hud/level_display.h"
#include "model/catalogue/selection_context_static.h"
#include "model/rules/quests/quest_event_name.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"

namespace quav {

void HUDScript::setTeaching(bool isTeaching, std::optional<HudFeature> allowed) {
  isTeaching_ = isTeaching;
  taughtFeature_ = allowed;
  ShowFeature(HudFeature::goals, !isTeaching || allowed == HudFeature::goals);
  ShowViewModeButton(!isTeaching);
  ToggleButtons(true);
  SetIAPEnabled(!isTeaching);
}

bool HUDScript::ViewModeEnabled() const { return viewModeButton_->ViewModeEnabled(); }
void HUDScript::ShowViewModeButton(bool visible) { viewModeButton_->object().setActive(visible); }

void HUDScript::SetHUDComponentsEnabled(bool enabled, const Objects& components) {
  for (const Ref<SceneObject>& component : components) {
    if (!component) continue;
    if (auto* slides = component->get<UIViewModeHelper>()) {
      slides->Toggle(enabled);
    } else {
      component->setActive(enabled);
    }
  }
  ViewModeStatusChanged(!enabled);
}

void HUDScript::SetViewModeEnabled(bool enabled, bool questTrigger) {
  viewModeButton_->OnViewModeChange(enabled);
  Objects components = viewModeTogglable;
  if (GameServerState::Instance().isVisiting()) {
    std::erase_if(components, [this](const auto& one) { return contains(friendHUDTogglable, one); });
  }
  SetHUDComponentsEnabled(!enabled, components);
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  if (enabled) {
    UIManager::Instance()->PopAll();
    if (grid) grid->DeselectEntity();
    contextbar_->Disable();
  } else {
    contextbar_->Enable();
  }
  if (grid) grid->SetSelectionContext(enabled ? viewSelectionContext_ : nullptr);
  overlay.fade(!enabled, "view");
  if (!enabled && questTrigger) {
    act<GameFreeQuestEvent>({.showsError = false}, QuestEventName::VIEW_MODE);
  }
}

}  // namespace quav
