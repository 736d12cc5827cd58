#include "menus/crafting/recipe_list_script.h"

#include <tuple>

#include "base/containers.h"
#include "base/merge_sort.h"
#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "island/game_state_manager.h"
#include "island/structures/ui_structure_constructor.h"
#include "menus/crafting/blade_entry_recipe.h"
#include "menus/store/sale_tag.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {
namespace {

using ConstructorType = UIStructureConstructor::ConstructorType;

const RecipeBookStatic& bookOf(const UIStructureConstructor& crafter) {
  return dynamic_cast<const StructureStatic&>(*crafter.staticData).recipeBook;
}

EntityType categoryOf(const RecipeStatic& recipe) {
  const EntityStatic* product = productOf(&recipe);
  return product ? product->getType() : EntityType::INVALID;
}

// Where costumes and jewels are made, what is on offer comes first.
auto recipeOrder(ConstructorType type, const BladeEntryRecipe& entry) {
  const bool isTrunk = type == ConstructorType::Workshop || type == ConstructorType::CostumeTrunk;
  const bool isJeweller = type == ConstructorType::Jewler;
  const RecipeStatic& recipe = *entry.recipeStatic;
  const bool isOrdinary = !(isTrunk || isJeweller) || !entry.saleTag->IsVisible();
  const std::int32_t weight = isTrunk || isJeweller ? recipe.sortWeight : 0;
  return isTrunk ? std::tuple(isOrdinary, weight, recipe.level, recipe.baseTime)
                 : std::tuple(isOrdinary, recipe.level, weight, recipe.baseTime);
}

bool wants(const Monster& monster, std::int32_t item) {
  const QuestPtr order = getUIOrder(monster);
  if (!order || !order->getStaticQuest() || !order->timer.isActiveAt(GameServerState::Instance().getTime())) {
    return false;
  }
  return std::ranges::any_of(order->getStaticQuest()->goals.goals, [&](const QuestGoal& goal) {
    return goal.eventName == QuestEventName::MONSTER_FEED_ORDER && goal.value == item;
  });
}

MonsterWants whoWants(std::int32_t item) {
  auto found = MonsterWants::nobody;
  for (const MonsterPtr& monster : getPlayerMonsters(*GameServerState::Instance().uiPlayer,
                                                     GameStateManager::Instance().GetCurrentIslandId())) {
    if (!wants(*monster, item)) continue;
    if (monster->getFavorite()) return MonsterWants::favorite;
    found = MonsterWants::somebody;
  }
  return found;
}

}  // namespace

void RecipeListScript::describe(TypeBuilder<RecipeListScript>& type) {
  type.base<Component>();
  type.needs<&RecipeListScript::grid_, &RecipeListScript::scrollView_, &RecipeListScript::recipeEntry_>();
}

void RecipeListScript::Init(const UIStructureConstructor& crafter) {
  target_ = crafter;
  for (const RecipeStatic* recipe : bookOf(crafter).recipes) {
    if (!recipe || recipe->rewards.empty()) continue;
    const EntityType category = categoryOf(*recipe);
    if (!contains(categories_, category)) categories_.push_back(category);
  }
  // Whatever is spent or collected may decide what can be made.
  GameServerState::Instance().CommandExecuted.subscribe(this, [this](const ServerCommand&) {
    for (BladeEntryRecipe* entry : grid_->object().allInChildren<BladeEntryRecipe>()) entry->MarkLacking();
  });
  grid_->comparison = comparedBy([type = crafter.constructorType](const SceneObject& entry) {
    return recipeOrder(type, entry.require<BladeEntryRecipe>());
  });
}

void RecipeListScript::SetCategory(EntityType category) {
  grid_->clear();
  if (!target_) return;
  for (const RecipeStatic* recipe : bookOf(*target_).recipes) {
    const bool isShown =
        recipe && !recipe->rewards.empty() && !isUpgrade(*recipe) && categoryOf(*recipe) == category;
    if (isShown) add(*recipe);
  }
  grid_->reposition();
  scrollView_->resetPosition();
}

void RecipeListScript::Refresh() {
  for (BladeEntryRecipe* entry : grid_->object().allInChildren<BladeEntryRecipe>()) {
    const RecipeStatic& recipe = *entry->recipeStatic;
    entry->Init(target_->InstanceId(), recipe);
    entry->SetMonsterWants(whoWants(recipe.rewards.front()->getDatabaseID()));
  }
}

void RecipeListScript::add(const RecipeStatic& recipe) {
  auto& entry = recipeEntry_->copy(scene(), &grid_->object()).require<BladeEntryRecipe>();
  const auto command = entry.Init(target_->InstanceId(), recipe);
  if (recipe.getIsLocked(&command->offer())) return entry.object().destroy();
  entry.SetMonsterWants(whoWants(recipe.rewards.front()->getDatabaseID()));
  DraggableUIElement& picture = *entry.objectSprite;
  picture.reparentTarget = reparentTarget;
  // In another finger's hand it may outlive its entry.
  picture.ElementGrabbed.subscribe(&entry, [this, &entry](auto&) { RecipeGrabbed(entry); });
  picture.ElementDragged.subscribe(&entry, [this, &entry](auto&, Vec2 step) { RecipeDragged(entry, step); });
  picture.ElementDropped.subscribe(&entry, [this, &entry](auto&) { RecipeDropped(entry); });
}

}  // namespace quav
