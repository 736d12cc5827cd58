#include "island/structures/ui_structure.h"

#include <fmt/format.h>

#include <optional>

#include "client/game_server_state.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/orders/ordering.h"
#include "engine/scene/template.h"
#include "island/grid/grid.h"
#include "island/overlay/notification_icon.h"
#include "island/overlay/object_progress_bar.h"
#include "island/popups/collect_decoration_menu.h"
#include "island/popups/notification_no_space.h"
#include "island/popups/speedup_confirmation_script.h"
#include "island/structures/item_result_slot.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/orders.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/work.h"
#include "services/ads/ad_support.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/widgets/followers.h"

namespace quav {

void LevelAnimation::describe(TypeBuilder<LevelAnimation>& type) {
  type.fields<&LevelAnimation::level, &LevelAnimation::animations>();
}

void UIStructure::describe(TypeBuilder<UIStructure>& type) {
  type.base<UIGameEntity>();
  type.fields<&UIStructure::menu_, &UIStructure::levelAnimations_, &UIStructure::resultSlotTemplate_,
              &UIStructure::craftingCompleteNotificationTemplate_, &UIStructure::lockedNotificationTemplate_,
              &UIStructure::upgradeParticlesTemplate_, &UIStructure::upgradeComplete_,
              &UIStructure::upgradeRefId_, &UIStructure::DontCollectOnSelect,
              &UIStructure::DeselectOnUpgradeComplete>();
}

const Structure* UIStructure::structure() const {
  return dynamic_cast<const Structure*>(InstanceItem().get());
}

const EntityStatic* UIStructure::queued(std::int32_t index) const {
  return productOf(queuedRecipe(*structure(), index));
}

const EntityStatic* UIStructure::finished(std::int32_t index) const {
  const CraftingQueue& queue = structure()->craftingQueue;
  const bool isDone =
      queue.peek(index) && queue.secondsSinceDone(index, GameServerState::Instance().getTime()) >= 0;
  return isDone ? queued(index) : nullptr;
}

void UIStructure::DisplayMenu() {
  if (!menu_.empty()) openMenu(menu_);
}

void UIStructure::CreateNotificationObject() {
  const auto& source = looksLocked_ ? lockedNotificationTemplate_ : craftingCompleteNotificationTemplate_;
  if (!source || notificationIcon()) return;
  auto& icon = source->copy(scene()).require<NotificationIcon>();
  icon.Init(*this);
  RegisterNotification(icon.object());
}

bool UIStructure::isLocked() const {
  return GameServerState::Instance().activePlayer->info.level < staticData->level;
}

void UIStructure::DisplayUnlockTooltip() {
  HudPort::current().DisplayUnlockTooltip(*this, ProgressBarRoot());
}

// --- how it looks

void UIStructure::showLocked(bool locked) {
  constexpr Color dusk{0.62f, 0.6f, 0.78f};
  looksLocked_ = locked;
  Tint(locked ? dusk : Color());
  DestroyNotification();
  if (AnimationsLoaded && InitializedOnGrid) CreateNotificationObject();
}

void UIStructure::Init(const EntityStatic& entry) {
  UIGameEntity::Init(entry);
  play("idle");
}

void UIStructure::setInstanceItem(WorldEntityPtr item) {
  UIGameEntity::setInstanceItem(std::move(item));
  if (structure()) UpdateActiveAnimation();  // before anybody sees it
}

void UIStructure::Tick() {
  UIGameEntity::Tick();
  if (structure() && AnimationsLoaded && InitializedOnGrid) UpdateCraftingProgress();
}

bool UIStructure::isWorking() const {
  return structure() && craftingProgress(*structure(), GameServerState::Instance().getTime()).complete <
                            structure()->craftingQueue.internalQueueCount();
}

void UIStructure::UpdateActiveAnimation() {
  const bool isDone = structure()->craftingQueue.internalQueueCount() > 0;
  play(isWorking() ? "working" : isDone ? "done" : restingAnimation());
}

void UIStructure::UpdateCraftingProgress() {
  UpdateActiveAnimation();
  const bool works = isWorking();
  showProgressBar(works && !structure()->craftingQueue.usesSeparateTimers() && showsProgressBar());
  tellFinished();
  UpdateResultSlotContent();
  if (IsSelected()) HudPort::current().SetButtonEnabled("ContextButton_SpeedUp", works);
  UpdateActiveContext();
}

void UIStructure::Poll() {
  UIGameEntity::Poll();
  if (IsSelected()) HudPort::current().SetButtonEnabled("ContextButton_Upgrade", UpgradeCommand() != nullptr);
}

std::shared_ptr<ContextStatic> UIStructure::SelectedContext() const {
  return activeContext && isInUse() ? activeContext : selectedContext;
}

bool UIStructure::isInUse() const {
  return structure() && structure()->craftingQueue.internalQueueCount() > 0;
}

std::string UIStructure::animationPath(std::string_view animation) const {
  const LevelAnimation* latest = nullptr;
  for (const LevelAnimation& look : levelAnimations_) {
    const bool isReached = structure() && look.level <= structure()->getLevel();
    if (isReached && (!latest || latest->level < look.level)) latest = &look;
  }
  const std::string& icon = staticData->IconRef.guid;
  const std::string folder = latest ? latest->animations : icon.substr(0, icon.rfind('/'));
  return fmt::format("{}/{}", folder, animation);
}

void UIStructure::play(std::string_view animation) {
  const std::string path = animationPath(animation);
  if (path == animation_) return;
  animation_ = path;
  const auto show = [this, loading = grid->StartAsyncLoad()](const auto&, const auto& loaded) {
    if (loaded) GetAnimRenderer()->SetAnimData(loaded);
  };
  animations_.startRequest(this, ObjectRef<AnimData2D>(path), show);
}

void UIStructure::OnAnimChange(AnimRenderer2D& renderer, const std::shared_ptr<AnimData2D>& before,
                               const std::shared_ptr<AnimData2D>& now) {
  UIGameEntity::OnAnimChange(renderer, before, now);
  if (!now || !resultSlotTemplate_) return;
  for (std::size_t i = 0;; ++i) {
    const int node =
        renderer.AnimController()->FindNodeIDByName("controlpoint_itemspawn_" + std::to_string(i));
    if (node < 0) break;
    if (i == resultSlots_.size()) {
      auto& slot = resultSlotTemplate_->copy(scene(), &object()).require<ItemResultSlot>();
      slot.Init(object());
      resultSlots_.emplace_back(slot);
    }
    resultSlots_[i]->object().transform().setPosition(renderer.GetNodeLocalPosition(node));
  }
  arrangeAttached();
}

void UIStructure::showProgressBar(bool visible) {
  if (!visible) return DestroyProgressBar();
  if (progressBar() || !CreateProgressBar(ProgressBarOffset())) return;
  if (keepsProgressBar()) progressBar()->require<ObjectProgressBar>().addReasonNotToFade(menu_);
  HudPort::current().setOrderOfAttached(*this, GetAnimSortOrder());
  arrangeAttached();
}

// What hangs on a mirrored view would show its back.
void UIStructure::arrangeAttached() {
  const AnimRenderer2D& renderer = *GetAnimRenderer();
  const Quat towardsCamera = renderer.Flipped() ? Quat(0, 0, 1, 0) : Quat(1, 0, 0, 0);
  int order = renderer.SortingLayerOrder();
  for (const Ref<ItemResultSlot>& slot : resultSlots_) {
    slot->setSorting(renderer.SortingLayerName(), ++order);
    slot->object().transform().setRotation(towardsCamera);
  }
  if (progressBar()) progressBar()->transform().setRotation(towardsCamera);
}

void UIStructure::SetAnimSortingLayer(SortingLayer layer) {
  UIGameEntity::SetAnimSortingLayer(layer);
  arrangeAttached();
}

void UIStructure::UpdateAnimSortOrder() {
  UIGameEntity::UpdateAnimSortOrder();
  arrangeAttached();
}

void UIStructure::UpdateAnimFlip() {
  UIGameEntity::UpdateAnimFlip();
  arrangeAttached();
}

// Everything stays in its slot until it is collected.
void UIStructure::UpdateResultSlotContent() {
  constexpr double oneAfterAnother = 0.1, glowsAfter = 0.25;  // for each place in the queue
  for (const Ref<ItemResultSlot>& slot : resultSlots_) {
    if (slot->Entity() && slot->Entity() != itemToShow(slot->queueIndex)) slot->Clear();
  }
  const CraftingQueue& queue = structure()->craftingQueue;
  double delay = 0;
  for (std::int32_t index = 0; index < queue.internalQueueCount(); ++index) {
    const EntityStatic* made = itemToShow(index);
    const auto shows = [&](const Ref<ItemResultSlot>& slot) {
      return slot->Entity() && slot->queueIndex == index;
    };
    if (!made || std::ranges::any_of(resultSlots_, shows)) continue;
    const auto isEmpty = [](const Ref<ItemResultSlot>& slot) { return !slot->Entity(); };
    const auto slot = std::ranges::find_if(resultSlots_, isEmpty);
    if (slot == resultSlots_.end()) return;
    (*slot)->SetEntity(*made, delay);
    if (resultsGlow()) (*slot)->Pulse(glowsAfter * index);
    (*slot)->queueIndex = index;
    delay += oneAfterAnother;
  }
}

// Also of what no slot shows, such as a level of its own.
void UIStructure::tellFinished() {
  constexpr std::int64_t newFor = 5;  // seconds
  const ServerTime now = GameServerState::Instance().getTime();
  const std::int32_t complete = craftingProgress(*structure(), now).complete;
  if (complete <= std::exchange(complete_, complete)) return;
  const CraftingQueue& queue = structure()->craftingQueue;
  std::optional<std::int32_t> latest;  // of eggs, which lie side by side, it may be any
  for (std::int32_t i = 0; i < queue.internalQueueCount(); ++i) {
    if (!finished(i)) continue;
    if (!latest || queue.secondsSinceDone(i, now) <= queue.secondsSinceDone(*latest, now)) latest = i;
  }
  if (!latest) return;
  const StructureStatic* definition = structure()->getStructureStatic();
  if (definition && soundsWhenDone() && queue.secondsSinceDone(*latest, now) <= newFor) {
    AudioManager::PlaySound(definition->SoundOnComplete, AudioManager::SoundContext::ANY);
  }
  OnCraftingComplete(*this, *finished(*latest));
}

// --- collecting

void UIStructure::Select() {
  Tick();
  if (!AllowTouch) return;
  if (structure() && structure()->craftingQueue.slotCount > 0) {
    AdSupport::Instance()->preload(SpeedupConfirmationScript::adPlacement);
  }
  if (DontCollectOnSelect && !isLocked()) return PushCraftMenu();
  std::int32_t index = 0;
  if (structure()) {
    const std::int32_t count = structure()->craftingQueue.internalQueueCount();
    while (index < count && !finished(index)) ++index;
    if (index == count) index = 0;
  }
  CollectQueueIndex(index);
}

void UIStructure::PushCraftMenu() {
  if (HasMenu()) return;
  UIGameEntity::Select();
  Poll();
  DisplayMenu();
  if (!HasMenu()) FocusOnStructure();  // which a menu would have done
}

void UIStructure::CollectQueueIndex(std::int32_t index) {
  GameServerState& game = GameServerState::Instance();
  const auto command = game.command<GameCraftQueueCollect>(InstanceId(), index);
  game.applyBestOffer(*command);
  const ValidationCode code = game.commandValidate(*command);
  const bool hasNothing =
      code == ValidationCode::NO_ITEMS_FOUND || code == ValidationCode::INCORRECT_OBJECT_TYPE;
  if (hasNothing && !isLocked()) return PushCraftMenu();
  if (!HasMenu()) grid->DeselectEntity();
  if (code == ValidationCode::SUCCESS) {
    CollectRewardsAtIndex(index);
  } else if (isLocked()) {
    DisplayUnlockTooltip();
  } else if (code == ValidationCode::INSUFFICIENT_INVENTORY_SPACE) {
    NotificationNoSpace::DisplayVaultFull(object());
  } else {
    tellRefusal(code, *command);
  }
}

void UIStructure::CollectRewardsAtIndex(std::int32_t index) {
  const EntityStatic* made = finished(index);
  const EntityType type = made ? made->getType() : EntityType::GENERIC;
  if (type == EntityType::DECORATION) {
    startRoutine(placeOrStore(*made, index));
  } else if ((type == EntityType::MONSTER && !hatches(queuedRecipe(*structure(), index))) ||
             (type == EntityType::STRUCTURE && made != staticData)) {
    startRoutine(letPlace(*made, index));
  } else if (const auto done = act<GameCraftQueueCollect>({.source = &object()}, InstanceId(), index)) {
    collected(index, done.rewards);
    if (made == tuning().structureUpgrade.Object()) OnUpgrade();
  }
}

Routine<> UIStructure::letPlace(const EntityStatic& entry, std::int32_t index) {
  if (co_await placeCrafted(entry, index, entry.getType() == EntityType::DECORATION)) {
    collected(index, {std::make_shared<InventoryEntity>(entry.getDatabaseID(), 1)});
  }
}

Routine<> UIStructure::placeOrStore(const EntityStatic& decoration, std::int32_t index) {
  if (IsSelected()) grid->DeselectEntity();  // and its menu closes
  const auto manager = UIManager::Instance();
  const Ref<CollectDecorationMenu> popup =
      manager->PushMenu<CollectDecorationMenu>("menu_collect_decoration", manager->frontPopupRoot.get());
  if (!popup) co_return;
  popup->Init(decoration);
  const auto choice = std::make_shared<std::optional<bool>>();
  popup->ConfirmationSubmitted.subscribe(this, [choice](bool place) { *choice = place; });
  co_await until([=] { return choice->has_value() || !popup; });
  if (!choice->has_value()) co_return;
  if (choice->value()) {
    startRoutine(letPlace(decoration, index));
  } else if (const auto done = act<GameCraftQueueCollect>({.source = &object(), .showsQuantities = false},
                                                          InstanceId(), index)) {
    collected(index, done.rewards);
  }
}

// The others have moved up in the queue.
void UIStructure::collected(std::int32_t index, const InventoryEntityList& items) {
  for (const Ref<ItemResultSlot>& slot : resultSlots_) {
    if (!slot->Entity() || slot->queueIndex < index) continue;
    slot->queueIndex == index ? slot->Clear() : void(--slot->queueIndex);
  }
  OnCraftCollect(*this, items);
  UpdateCraftingProgress();
}

// --- speeding up

void UIStructure::ConfirmSpeedUp() {
  if (!isWorking()) return;
  if (!structure()->craftingQueue.usesSeparateTimers()) return UIGameEntity::ConfirmSpeedUp();
  ShowSpeedUpConfirmation({}, SpeedupConfirmationScript::allItems);
}

void UIStructure::ShowSpeedUpAtIndex(std::int32_t index) {
  const CraftingQueue& queue = structure()->craftingQueue;
  const CraftingQueuedItem* item = queue.usesSeparateTimers() ? queue.peek(index) : nullptr;
  if (!item || finished(index)) return;
  ServerTime completionTime = item->startTime;
  completionTime.addSeconds(item->totalTime);
  ShowSpeedUpConfirmation(completionTime, index);
}

void UIStructure::OnSpeedUpConfirmation() {
  if (DeselectOnUpgradeComplete && IsSelected()) grid->DeselectEntity();
}

// --- growing

bool UIStructure::isGrowing() const {
  const RecipeStatic* recipe = structure() ? findUpgradeRecipe(*structure()) : nullptr;
  return recipe && std::ranges::any_of(
                       structure()->craftingQueue.internalQueuedItems(),
                       [&](const CraftingQueuedItem& item) { return item.recipeId == recipe->databaseId; });
}

std::shared_ptr<ServerCommand> UIStructure::UpgradeCommand() const {
  if (!structure() || !structure()->getStructureStatic()) return nullptr;
  // Beds count only at home, so elsewhere none are sold.
  if (isCastle(*structure()) && structure()->islandDatabaseId != coreIslandId()) return nullptr;
  GameServerState& game = GameServerState::Instance();
  const auto unlessGrown = [&](std::shared_ptr<ServerCommand> command) {
    game.applyBestOffer(*command);
    return game.commandValidate(*command) == ValidationCode::MAX_LEVEL ? nullptr : command;
  };
  if (const RecipeStatic* recipe = findUpgradeRecipe(*structure())) {
    if (isGrowing()) return nullptr;  // a second time it would cost as much again and change nothing
    return unlessGrown(game.command<GameCraftQueueAdd>(InstanceId(), recipe->databaseId));
  }
  return getUIOrder(*structure()) ? unlessGrown(game.command<GameOrderComplete>(InstanceId())) : nullptr;
}

std::string UIStructure::CreateUpgradeDescription() const {
  return VykLocalization::getString(upgradeRefId_, {{"{UPGRADABLE_STAT}", GetUpgradeStat()}});
}

void UIStructure::OnUpgrade() {
  AudioManager::PlaySound(upgradeComplete_, AudioManager::SoundContext::ANY);
  if (!upgradeParticlesTemplate_) return;
  SceneObject& particles = upgradeParticlesTemplate_->copy(scene(), &object());
  particles.transform().setPosition(NotificationOffset());
}

std::string UIStructure::GetUpgradeStat() const {
  const StructureStatic* definition = structure() ? structure()->getStructureStatic() : nullptr;
  const XPTable* speed = definition ? definition->levelSpeed.Object() : nullptr;
  if (!speed) return {};
  const auto faster = [&](std::int32_t level) { return speed->tableValueAsPercent(level) - 100; };
  const std::int32_t level = structure()->getLevel();
  return fmt::format("{}% -> {}%", faster(level), faster(level + 1));
}

std::string UIStructure::levelChange(const XPTable* table) const {
  if (!table || !structure()) return {};
  const std::int32_t level = structure()->getLevel();
  return fmt::format("{} -> {}", table->tableInt(level), table->tableInt(level + 1));
}

void UIStructure::FocusOnStructure() const {
  if (const auto* focus = object().get<UIFocusEntity>()) focus->Focus(object());
}

}  // namespace quav
