#include "client/game_server_state.h"
#include "commands/account/profile.h"
#include "engine/scene/scene.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/level_display.h"
#include "model/player/player_state.h"
#include "model/rules/quests/tutorial_set.h"
#include "tutorials/tutorial_launcher_script.h"
#include "ui/actions/player_action.h"

namespace quav {

TutorialLauncherScript* HUDScript::Tutorial() const {
  return tutorial_ && tutorial_->isRunning() ? tutorial_.get() : nullptr;
}

bool HUDScript::LaunchTutorial(std::shared_ptr<const TutorialSet> set) {
  const bool isIntro = !set || set == introTutorialSet_;
  if (isIntro) set = introTutorialSet_;
  const GameServerState& game = GameServerState::Instance();
  const bool knowsTheGame = game.activePlayer->info.tutorialComplete;
  const bool canWait = !knowsTheGame || Tutorial() || game.isVisiting() || TeleportingMonster();
  if (!isIntro && canWait) return false;
  if (Tutorial()) tutorial_->DestroyTutorial();

  const bool isLearnt = isIntro ? knowsTheGame : set->IsComplete();
  if (set && !isLearnt && set->nextStep(0) != TutorialSet::none) {
    tutorial_ = scene().create("Tutorial", &object()).add<TutorialLauncherScript>();
    tutorial_->Init(set);
    return true;
  }
  if (isIntro) {
    if (!knowsTheGame) act<ServerTutorialComplete>({.showsError = false});
    setTeaching(false);
  }
  return false;
}

void HUDScript::setTeaching(bool isTeaching, std::optional<HudFeature> allowed) {
  isTeaching_ = isTeaching;
  taughtFeature_ = allowed;
  ShowFeature(HudFeature::goals, !isTeaching || allowed == HudFeature::goals);
  ShowViewModeButton(!isTeaching);
  level->enableLevelUpMenu = !isTeaching;
  ToggleButtons(true);
  SetIAPEnabled(!isTeaching);
}

}  // namespace quav
