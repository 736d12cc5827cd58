#include "tutorials/hud_tutorials.h"

#include "client/game_server_state.h"
#include "commands/account/profile.h"
#include "engine/scene/scene.h"
#include "island/game_state_manager.h"
#include "menus/hud/hud_script.h"
#include "model/player/player_state.h"
#include "model/rules/quests/tutorial_set.h"
#include "tutorials/tutorial_launcher_script.h"
#include "ui/actions/player_action.h"

namespace quav {

void HudTutorials::describe(TypeBuilder<HudTutorials>& type) {
  type.base<Component>();
  type.fields<&HudTutorials::introTutorialSet_>();
}

TutorialLauncherScript* HudTutorials::Tutorial() const {
  return tutorial_ && tutorial_->isRunning() ? tutorial_.get() : nullptr;
}

bool HudTutorials::LaunchTutorial(std::shared_ptr<const TutorialSet> set) {
  const GameServerState& game = GameServerState::Instance();
  const bool knowsTheGame = game.activePlayer->info.tutorialComplete;
  // Another player object has come, and new views with it: what is being taught begins anew with them.
  const bool goesOn = !set && knowsTheGame && Tutorial();
  if (goesOn) set = tutorial_->set();
  const bool isIntro = !set || set == introTutorialSet_;
  if (isIntro) set = introTutorialSet_;
  const bool canWait = !goesOn && (!knowsTheGame || Tutorial() || game.isVisiting() ||
                                   GameStateManager::Instance().arrivals.TeleportingMonster());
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
    object().require<HUDScript>().setTeaching(false);
  }
  return false;
}

}  // namespace quav
