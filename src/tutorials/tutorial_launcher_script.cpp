#include "tutorials/tutorial_launcher_script.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "commands/quests/collecting.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/ui/panel.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "model/catalogue/game_static_state.h"
#include "model/rules/quests/quest_event_name.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "tutorials/tutorial_base.h"
#include "tutorials/tutorial_steps.h"
#include "ui/actions/player_action.h"
#include "ui/core/input_lock.h"

namespace quav {

TutorialLauncherScript::TutorialLauncherScript() = default;
TutorialLauncherScript::~TutorialLauncherScript() = default;

void TutorialLauncherScript::describe(TypeBuilder<TutorialLauncherScript>& type) { type.base<Component>(); }

void TutorialLauncherScript::Init(std::shared_ptr<const TutorialSet> set) {
  set_ = std::move(set);
  SceneObject& front = *UIManager::Instance()->frontPopupRoot;
  menu_ = engine().assets().find<Template>("tutorials/menu")->copy(scene(), &front).require<TutorialMenu>();
  menu_->object().require<Panel>().anchorTo(front);
  locks_ = std::make_unique<TutorialLocks>();
  startRoutine(run());
}

Routine<> TutorialLauncherScript::WaitForGridToSync(std::shared_ptr<const TutorialSet> set) {
  const auto grid = [] { return GameStateManager::Instance().grid.get(); };
  for (bool isThere = false; !isThere;) {
    isThere = grid();
    co_await seconds(1);
  }
  while (!grid() || !grid()->SyncToGridComplete) co_await endOfFrame();
  Init(std::move(set));
}

void TutorialLauncherScript::DestroyTutorial() {
  if (!isRunning()) return;
  QuestManager::Instance().CurrentTutorial = nullptr;
  locks_.reset();
  stopRoutines();
  if (menu_) menu_->object().destroy();
  object().destroy();
}

void TutorialLauncherScript::OnDestroyed() { DestroyTutorial(); }

Routine<> TutorialLauncherScript::run() {
  // The player still arrives.
  co_await until([] {
    const Ref<Grid>& grid = GameStateManager::Instance().grid;
    return !InputLock::isHeld() && (!grid || grid->SyncToGridComplete);
  });
  try {
    for (std::size_t next = set_->nextStep(0); next != TutorialSet::none;) {
      if (co_await teach(set_->steps[next])) {
        next = set_->nextStep(next + 1);
      } else if (step_->wantsBack() && next > 0) {
        --next;
      } else {
        if (step_->wantsBack()) Log::error("The tutorial step {} has none before it", set_->steps[next].name);
        break;  // another time
      }
    }
  } catch (...) {
    Log::currentException("a tutorial has ended early");  // and goes on with the next start
  }
  DestroyTutorial();
}

Routine<bool> TutorialLauncherScript::teach(const TutorialStatic& data) {
  const auto& quests = GameServerState::Instance().getStaticData()->quests;
  QuestManager::Instance().CurrentTutorial = quests.Get(set_->FindNextTutorialQuest());
  locks_->lockAll();
  menu_->closeAll();
  step_ = makeTutorialStep(data.step);
  step_->Init(data, *menu_, *locks_);
  bool isLearnt = step_->IsDone();
  if (!isLearnt && step_->IsPossible()) {
    RoutineHandle teaching = startRoutine(step_->Teach());
    co_await until([&] { return !teaching.running() || step_->IsDone() || !step_->IsPossible(); });
    isLearnt = (!teaching.running() && !step_->wantsBack()) || step_->IsDone();
    if (!teaching.running()) co_await teaching;  // for its error
    teaching.stop();
  }
  step_->removeSigns();
  if (isLearnt) {
    GameServerState::Instance().SendMetricEvent("tutorial", {{"step", data.name}});
    if (data.isOpen()) co_await collect(data);
  }
  co_return isLearnt;
}

Routine<> TutorialLauncherScript::collect(const TutorialStatic& data) {
  while (data.isOpen() &&
         !act<GameFreeQuestCollect>({.showsError = false}, data.quest, QuestEventName::TUTORIAL_COMPLETE)) {
    co_await nextFrame();
  }
}

}  // namespace quav
