#include "island/structures/ui_chromatic_rift.h"

#include "client/game_server_state.h"
#include "commands/exploring/rift.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "island/camera_scroller.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/overlay/monster_display_widget.h"
#include "island/popups/monster_transform_animation.h"
#include "island/popups/rift_open_notification_script.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/structure.h"
#include "model/ports/interface_port.h"
#include "model/rules/quests/tutorial_set.h"
#include "model/rules/rift.h"
#include "model/rules/schedules/schedules.h"
#include "model/rules/work.h"
#include "model/rules/work_results.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/input_lock.h"
#include "ui/core/menu_script.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/reward_item_popup_script.h"

namespace quav {
namespace {

enum class Exploration { none, running, done };

Exploration explorationIn(const Structure& rift) {
  if (rift.craftingQueue.internalQueueCount() == 0) return Exploration::none;
  const ServerTime now = GameServerState::Instance().getTime();
  return rift.craftingQueue.secondsSinceDone(0, now) >= 0 ? Exploration::done : Exploration::running;
}

bool isOpen(const Structure& rift) {
  const auto schedules = Schedules::Instance();
  return schedules && schedules->IsAnyRiftOpenOnIsland(rift.islandDatabaseId);
}

}  // namespace

void UIChromaticRift::describe(TypeBuilder<UIChromaticRift>& type) {
  type.base<UIStructure>();
  type.fields<&UIChromaticRift::riftMonsterDisplayTemplate_,
              &UIChromaticRift::monsterTransformAnimationTemplate_, &UIChromaticRift::riftTutorial_,
              &UIChromaticRift::fragmentTutorial_>();
}

// --- how it looks

bool UIChromaticRift::hasReasonToBeSeen() const {
  if (isMoving() || HasMenu() || isOpen(*structure())) return true;
  const auto schedules = Schedules::Instance();
  return explorationIn(*structure()) != Exploration::none ||
         (schedules && schedules->IsAnyRiftOpenSoonOnIsland(structure()->islandDatabaseId));
}

std::string_view UIChromaticRift::restingAnimation() const {
  return isMoving() || HasMenu() || isOpen(*structure()) ? "idle" : "locked";
}

void UIChromaticRift::UpdateCraftingProgress() {
  SetVisible(hasReasonToBeSeen());
  if (IsVisible()) UIStructure::UpdateCraftingProgress();
  if (!isWorking()) hideExplorer();
  if (!isTaught_ && isOpen(*structure())) teach();
}

// When the player looks at the island, and at nothing else.
void UIChromaticRift::teach() {
  const auto manager = UIManager::Instance();
  const CameraScroller* camera = CameraScroller::main(scene());
  const GameStateManager& world = GameStateManager::Instance();
  const bool isBusy = InputLock::isHeld() || world.isLoading() || world.arrivals.TeleportingMonster() ||
                      TutorialPort::current().isTeaching() ||
                      explorationIn(*structure()) != Exploration::none || grid->SelectedEntity ||
                      grid->MovingEntity || !camera || camera->IsMoving();
  if (isBusy || !isRiftUnlocked() || !manager || !manager->hud || manager->ActiveMenus() > 0 ||
      manager->HasQueued())
    return;
  isTaught_ = true;
  TutorialPort::current().LaunchTutorial(riftTutorial_);
}

void UIChromaticRift::InitOnGrid(GridObject& place) {
  UIStructure::InitOnGrid(place);
  if (structure()) UpdateCraftingProgress();  // before anything is seen
}

bool UIChromaticRift::IsVisible() const {
  const MeshRenderer* picture = GetAnimRenderer()->MeshRenderer();
  return picture && picture->enabled();
}

void UIChromaticRift::SetVisible(bool visible) {
  if (MeshRenderer* picture = GetAnimRenderer()->MeshRenderer()) picture->setEnabled(visible);
}

// --- what a tap opens

void UIChromaticRift::DisplayMenu() {
  switch (explorationIn(*structure())) {
    case Exploration::done:
      return CollectRewards();
    case Exploration::running:
      return showExplorer();
    case Exploration::none:
      if (isOpen(*structure())) return void(openMenu("menu_chromatic_rift"));
      RiftOpenNotificationScript::open(structure()->islandDatabaseId);
  }
}

void UIChromaticRift::DisplayUnlockTooltip() {
  InterfacePort::current().DisplayNotification(
      VykLocalization::getString("LABEL_UNLOCKS_AT_LEVEL", {{"{LEVEL}", std::to_string(staticData->level)}}));
}

void UIChromaticRift::showExplorer() {
  const auto explorer = resultsRiftCollect(*structure()).explorer;
  if (!explorer || riftMonsterDisplay_) return;
  riftMonsterDisplay_ = MonsterDisplayWidget::show(*riftMonsterDisplayTemplate_, *this, *explorer);
}

void UIChromaticRift::Deselect() {
  UIStructure::Deselect();
  hideExplorer();
}

void UIChromaticRift::hideExplorer() {
  if (riftMonsterDisplay_) riftMonsterDisplay_->Hide();
  riftMonsterDisplay_ = nullptr;
}

// --- when the monster is back

void UIChromaticRift::CollectRewards() {
  if (!collecting_.running()) collecting_ = startRoutine(collect());
}

Routine<> UIChromaticRift::collect() {
  const RiftResults results = resultsRiftCollect(*structure());
  const auto* before =
      results.explorer ? dynamic_cast<const MonsterStatic*>(results.explorer->staticData.Object()) : nullptr;
  const MonsterStatic* after = results.resultMonster;
  if (!after) co_return;
  grid->DeselectEntity();
  if (before) co_await reveal(*before, *after);

  const Ref<Grid> island = grid;
  const GridObject* here = GridObj();
  if (!here || !here->gridChunk) co_return;  // it is being moved
  const ObjectPlacementArgs placed = co_await island->letPlace(*after, here->gridChunk.get(), here->cell);
  if (!placed.Confirmed) co_return;
  const auto refused = [island](ValidationCode code) { return island->explainsRefusal(code); };
  const auto done = act<GameRiftExploreCollect>({.showsGains = false, .refused = refused}, InstanceId(),
                                                structure()->islandDatabaseId, placed.Chunk->chunkId(),
                                                placed.cell.x, placed.cell.y, placed.Flipped);
  if (!done) co_return island->CancelPlaceGameEntity();
  placed.Ent->setInstanceItem(done.command->placed);
  island->PlaceGameEntity();
  UpdateCraftingProgress();
  OnCraftCollect(*this, done.rewards);
  island->startRoutine(showRewards(done.rewards, placed.Ent->object(), fragmentTutorial_));
}

// The reveal ends by itself, also when this view is gone by then.
Routine<> UIChromaticRift::reveal(const MonsterStatic& before, const MonsterStatic& after) {
  std::shared_ptr<Template> source;
  {
    const InputLock lock;
    source = co_await WaitForObjLoadRequest(monsterTransformAnimationTemplate_);
  }
  const Ref<MonsterTransformAnimation> shown =
      source ? MonsterTransformAnimation::play(*source, before, after) : nullptr;
  co_await until([shown] { return !shown; });
}

Routine<> UIChromaticRift::showRewards(InventoryEntityList rewards, Ref<SceneObject> from,
                                       std::shared_ptr<TutorialSet> tutorial) {
  const auto manager = UIManager::Instance();
  Ref<RewardItemPopupScript> popup = rewards.empty()
                                         ? nullptr
                                         : manager->PushMenu<RewardItemPopupScript>(
                                               "menu_popup_rift_rewards", manager->frontPopupRoot.get());
  if (!popup) co_return;
  popup->MenuScript::Init();
  popup->Init(rewards);
  TutorialPort::current().LaunchTutorial(tutorial);
  co_await until([popup] { return !popup || popup->isClosing(); });
  for (const InventoryEntityPtr& reward : rewards) {
    HudPort::current().ItemsGained({{.items = {reward}, .source = from.get(), .showsQuantities = false}});
    co_await seconds(0.15);
  }
}

}  // namespace quav
