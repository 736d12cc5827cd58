#include "island/entities/ui_obstacle.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/tween/tweens.h"
#include "foundation/content/obj_load_request.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "media/anim2d/anim_controller_2d.h"
#include "media/anim2d/anim_renderer_2d.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

void UIObstacle::describe(TypeBuilder<UIObstacle>& type) {
  type.base<UIStructure>();
  type.fields<&UIObstacle::destructionAnimation_>();
  type.operation("DestroyObstacle", &UIObstacle::DestroyObstacle);
}

void UIObstacle::UpdateActiveAnimation() { play(isInUse() ? "working" : "idle"); }

void UIObstacle::Tick() {
  if (leaving_.running()) return;
  UIStructure::Tick();
  if (structure() && finished(0)) CollectRewards();
}

// --- clearing it

const RecipeStatic* UIObstacle::GetDestroyRecipe() const {
  const auto* definition = dynamic_cast<const StructureStatic*>(staticData);
  const RecipeStatic* found = nullptr;
  for (const RecipeStatic* recipe :
       definition ? definition->recipeBook.recipes : std::vector<RecipeStaticDbRef>()) {
    const bool destroys = recipe && !recipe->rewards.empty() &&
                          recipe->rewards.front()->getDatabaseID() == tuning().structureDestroy.Id();
    if (destroys) found = recipe;
  }
  return found;
}

Routine<> UIObstacle::clear() {
  GameServerState& game = GameServerState::Instance();
  const RecipeStatic* recipe = GetDestroyRecipe();
  if (!recipe) co_return;
  const auto makeCommand = [&] {
    return game.command<GameCraftQueueAdd>(InstanceId(), recipe->getDatabaseID());
  };
  std::shared_ptr<ServerCommand> shown;  // whose price the player has agreed to
  if (playerOptions().removeObstacleConfirmation) {
    shown = makeCommand();
    game.applyBestOffer(*shown);
    std::string text =
        VykLocalization::getString("CONFIRMATION_REMOVE_OBSTACLE", {{"{ENTITY_NAME}", EntityName()}});
    if (const InventoryEntityList costs = shown->cost(*game.activePlayer); !costs.empty()) {
      const EntityStatic* currency = costs.front()->entity;
      text = filled(text, {{"{COST_QUANTITY}", std::to_string(costs.front()->count)},
                           {"{COST_ENTITY}", currency ? nameOf(*currency) : ""}});
    }
    const auto manager = UIManager::Instance();
    auto* question =
        manager->PushMenu<ConfirmationScript>("menu_popup_remove_obstacle", manager->frontPopupRoot.get());
    if (question) question->Init(text);
    if (!co_await answerOf(question)) co_return;
  }
  const auto tell = [&](ValidationCode code) {
    return isMissingSomething(code) || tellRequiredLevel(code, recipe->level);
  };
  ActionResult done = act(makeCommand(), {.promised = shown, .rewardsComeLater = true, .refused = tell});
  if (isMissingSomething(done.code)) {
    game.SendMetricEvent("buy_missing",
                         {{"reason", "obstacle"}, {"database_id", std::to_string(EntityId())}});
    done = co_await buyMissingMaterials(done.command, {.rewardsComeLater = true});
  }
  if (!done) co_return;
  Tick();
  if (IsSelected()) grid->DeselectEntity();
}

// --- when it is done

void UIObstacle::CollectRewards() {
  const auto done = act<GameCraftQueueCollect>({.showsError = false, .showsGains = false}, InstanceId(), 0);
  if (!done) return;
  if (IsSelected()) grid->DeselectEntity();
  InventoryEntityList found = done.rewards;
  std::erase_if(found, [](const InventoryEntityPtr& item) {
    return item->getDatabaseID() == tuning().structureDestroy.Id();
  });
  HudPort::current().ItemsGained({{found, &object()}});
  if (const auto* definition = dynamic_cast<const StructureStatic*>(staticData)) {
    AudioManager::PlaySound(definition->SoundOnRemove, AudioManager::SoundContext::ANY);
  }
  leaving_ = startRoutine(leave());
}

Routine<> UIObstacle::leave() {
  std::shared_ptr<AnimData2D> end;
  if (!destructionAnimation_.empty()) {
    end = co_await WaitForObjLoadRequest(ObjectRef<AnimData2D>(animationPath(destructionAnimation_)));
  }
  if (end) {
    const auto once = AnimController2D::Create();
    GetAnimRenderer()->SetAnimData(end, AnimRenderer2D::DEFAULT_START_TIME, once);
    co_await until([once] { return once->IsAnimationDone(); });
  } else {
    co_await engine().tweens().to(scaleOf(object()), Vec3(0), {.duration = 0.4, .curve = Ease::backIn});
  }
  Log::info("UIOBSTACLE: Anim done.  Destroying.");
  grid->DestroyGameEntity(*this);
}

}  // namespace quav
