#include "menus/options/credits_menu_script.h"

#include "commands/quests/progress.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/ui/scrolling/scroll_bar.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "model/rules/quests/quest_event_name.h"
#include "ui/actions/player_action.h"

namespace quav {

void CreditsMenuScript::describe(TypeBuilder<CreditsMenuScript>& type) {
  type.base<OptionPageScript>();
  type.fields<&CreditsMenuScript::scrollTime_>();
  type.needs<&CreditsMenuScript::scrollBar_>();
}

void CreditsMenuScript::OnStarted() {
  OptionPageScript::OnStarted();
  startTime_ = engine().time();
}

void CreditsMenuScript::OnFrame() {
  if (isClosing()) return;
  const float part = static_cast<float>(engine().time() - startTime_) / scrollTime_;
  scrollBar_->setValue(part);
  if (part < 1) return;
  CloseMenu();
  act<GameFreeQuestEvent>({.showsError = false}, QuestEventName::VIEW_CREDITS);
}

}  // namespace quav
