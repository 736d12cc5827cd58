#include "menus/monsters/monster_order_menu_script.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/entities/favorites.h"
#include "commands/entities/gifts.h"
#include "commands/entities/settings.h"
#include "commands/orders/ordering.h"
#include "engine/animator/animator.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/pointer.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "island/entities/ui_monster.h"
#include "island/overlay/monster_level_bar.h"
#include "island/popups/item_quantity_selection_popup.h"
#include "localization/vyk_localization.h"
#include "media/anim2d/small_animations.h"
#include "media/sounds/audio_manager.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/seasonal_cheer_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/tutorial_set.h"
#include "model/rules/roles.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/actions/player_action.h"
#include "ui/choosing/inventory_panel_script.h"
#include "ui/core/hud_port.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/dragging/draggable_ui_group.h"
#include "ui/dragging/drop_targets.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/order_requirement_entry.h"
#include "ui/popups/confirmation_script.h"
#include "ui/widgets/followers.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void MonsterOrderMenuScript::describe(TypeBuilder<MonsterOrderMenuScript>& type) {
  using Menu = MonsterOrderMenuScript;
  type.base<MenuScript>();
  type.fields<&Menu::favoriteTutorial_, &Menu::SoundMonsterLevelUp_, &Menu::SoundMonsterOrderComplete_,
              &Menu::SoundMonsterBonusOrderComplete_, &Menu::celebration_>();
  type.needs<&Menu::dropZone, &Menu::draggableGroup, &Menu::orderRoot_, &Menu::orderGrid_, &Menu::rewardGrid_,
             &Menu::titleLabel_, &Menu::countdownTimer_, &Menu::orderMultiplier_, &Menu::favoriteMultiplier_,
             &Menu::favoriteElements_, &Menu::wishes_, &Menu::reparentTarget_, &Menu::levelBar_,
             &Menu::inventoryRoot_, &Menu::inventory_, &Menu::recipeEntryTemplate_,
             &Menu::rewardEntryTemplate_>();
  type.operation("ToggleMenuState", &Menu::ToggleMenuState);
  type.operation("ToggleFavorite", &Menu::ToggleFavorite);
  type.operation("CancelOrder", &Menu::CancelOrder);
}

UIMonster& MonsterOrderMenuScript::view() const { return target->require<UIMonster>(); }
const Monster* MonsterOrderMenuScript::monster() const { return target ? view().monster() : nullptr; }

void MonsterOrderMenuScript::Init() {
  MenuScript::Init();
  if (!monster()) return CloseMenu();
  orderRoot_->Init(*target, Vec2(view().NotificationOffset()) / view().NotificationLocalScale().x);
  dropZone->Init(*target, Vec2(0), false);
  levelBar_->Init(view(), false, true);
  inventoryRoot_->setActive(false);
  inventory_->SetReparentTarget(reparentTarget_.get());
  inventory_->OnSelection.subscribe(this, [this](const EntityStatic* item) { give(*item); });
  inventory_->OnItemGrabbed.subscribe(this,
                                      [this](auto*, auto, auto&) { dropZone->setColliderEnabled(true); });
  inventory_->OnItemDropped.subscribe(this,
                                      [this](const EntityStatic* item, auto, DraggableUIElement& picture) {
                                        OnInventoryItemDropped(*item, picture);
                                      });
  DisplayFavoriteElements();
  SetOrder();
  // The player may have bought something in a menu over this one.
  UIManager::Instance()->MenuPopped.subscribe(this, [this] {
    if (!isClosing() && monster() && menuState_ == MenuState::Order) PopulateOrder();
  });
}

void MonsterOrderMenuScript::OnFrame() {
  if (!monster() || isClosing()) return;
  if (isFavorite_ != monster()->getFavorite()) {
    DisplayFavoriteElements();
    PopulateOrder();
  }
  const bool isThoughtOut = menuState_ == MenuState::Order && isReady_ != (OrderRemainingTime() < 1);
  if (isThoughtOut || order_ != getUIOrder(*monster())) SetOrder();
  if (!isReady_) countdownTimer_->setText(Utils::FormatTimePXNFormat(OrderRemainingTime() / 1000));
}

// --- the order

std::int64_t MonsterOrderMenuScript::OrderRemainingTime() const {
  if (!order_) return 0;
  return std::max<std::int64_t>(GameServerState::Instance().getTime().elapsedTime(order_->timer.start), 0);
}

void MonsterOrderMenuScript::SetOrder() {
  order_ = getUIOrder(*monster());
  isReady_ = OrderRemainingTime() < 1;
  titleLabel_->setText(VykLocalization::getString(isReady_ ? "LABEL_MONSTER_WANTS" : "LABEL_ORDER_READY_IN",
                                                  {{"%name%", monster()->name}}));
  wishes_->setActive(isReady_);
  countdownTimer_->object().setActive(!isReady_);
  PopulateOrder();
  if (menuState_ == MenuState::Feed) return ToggleMenuState();
  PlayOrderAnimation();
  showContextButtons();
}

void MonsterOrderMenuScript::PlayOrderAnimation() {
  orderRoot_->object().setActive(true);
  orderRoot_->object().require<Animator>().setTrigger("Repeat");
}

void MonsterOrderMenuScript::CancelOrder() {
  if (monster() && act<GameOrderCancel>({}, monster()->instanceId)) CloseMenu();
}

void MonsterOrderMenuScript::PopulateOrder() {
  draggableGroup->DestroyGroup();
  orderGrid_->clear();
  rewardGrid_->clear();
  cachedOrderXP_ = 0;
  if (!order_) return;
  GameServerState& game = GameServerState::Instance();
  const auto command = game.command<GameOrderComplete>(monster()->instanceId);
  game.applyBestOffer(*command);
  for (const InventoryEntityPtr& wish : command->cost(*game.activePlayer)) {
    if (!wish->entity) continue;
    auto& entry = recipeEntryTemplate_->copy(scene(), &orderGrid_->object()).require<OrderRequirementEntry>();
    entry.object().setName("Wish " + wish->entity->entityName);
    entry.Init(*wish->entity, wish->count, true);
    entry.EntryGrabbed.subscribe(this, [this](auto&) {
      levelBar_->UpdateLeadingProgress(cachedOrderXP_);
      draggableGroup->ResizeAll();
      dropZone->setColliderEnabled(true);
    });
    entry.EntryDropped.subscribe(this, &MonsterOrderMenuScript::entryDropped);
    auto& picture = entry.itemSprite->object().require<DraggableUIElement>();
    picture.reparentTarget = reparentTarget_;
    draggableGroup->AddMember(picture);
  }
  for (const InventoryEntityPtr& reward : command->reward(*game.activePlayer)) addReward(*reward);
  orderGrid_->reposition();
  rewardGrid_->reposition();
}

void MonsterOrderMenuScript::addReward(const InventoryEntity& reward) {
  if (isXP(reward)) return void(cachedOrderXP_ += reward.count);
  if (!reward.entity) return;
  SceneObject& entry = rewardEntryTemplate_->copy(scene(), &rewardGrid_->object());
  showPicture(*entry.getInChildren<SpriteWidget>(Inactive::include), reward.entity->IconRef);
  Label& amount = *entry.getInChildren<Label>(Inactive::include);
  ApplyProperties(reward.entity->fontProperties, amount);
  amount.setText("+" + groupedNumber(reward.count));
}

// How much better a wish pays than feeding does, or how much more a favourite gets for it.
void MonsterOrderMenuScript::DisplayFavoriteElements() {
  const PlayerStateStatic& rules = tuning();
  isFavorite_ = monster()->getFavorite();
  const float feeding = rules.giftingGoldMultiplier();
  const auto show = [&](Label& label, bool isShown, float gold) {
    label.object().setActive(isShown && feeding > 0);
    if (feeding > 0) label.setText(fmt::format("{:.3g}x", gold / feeding));
  };
  show(*orderMultiplier_, !isFavorite_, rules.orderGoldMultiplier());
  show(*favoriteMultiplier_, isFavorite_, rules.favoriteMonsterState.goldMultiplier());
  favoriteElements_->require<TweenAlpha>().play(isFavorite_);
  if (isFavorite_) TutorialPort::current().LaunchTutorial(favoriteTutorial_);
}

void MonsterOrderMenuScript::ToggleFavorite() {
  if (!monster()) return;
  engine().pointer().endClick();  // the star cannot be taken back so soon
  const auto refused = [this](ValidationCode code) {
    std::string text = "ERROR_FAVORITE_LIMIT";
    if (code == ValidationCode::INVALID_TIME) {
      const auto& lockout = monster()->favoriteLockout;
      const bool isPicked = lockout && lockout->start.isValid();
      text = isPicked ? VykLocalization::getString("ERROR_FAVORITE_INVALID_TIME") + " " +
                            Utils::FormatTimePXNFormat(lockout->secondsRemaining())
                      : "ERROR_FAVORITE_DRAWN";
    } else if (code != ValidationCode::LIMIT_EXCEEDED) {
      return false;
    }
    UIManager::Instance()->DisplayNotification(text);
    return true;
  };
  act<GameEntityFavorite>({.refused = refused}, monster()->instanceId, !monster()->getFavorite());
}

void MonsterOrderMenuScript::entryDropped(OrderRequirementEntry& entry) {
  auto& picture = entry.itemSprite->object().require<DraggableUIElement>();
  const bool isOver = picture.IsOver(dropZone->object());
  dropZone->setColliderEnabled(false);
  levelBar_->UpdateLeadingProgress(0);
  picture.ReturnToOrigin(false);
  if (isOver) startRoutine(CompleteOrder());
}

// What is missing can be bought.
Routine<> MonsterOrderMenuScript::CompleteOrder() {
  GameServerState& game = GameServerState::Instance();
  const std::int32_t id = monster()->instanceId, level = monster()->getLevel();
  const auto command = game.command<GameOrderComplete>(id);
  const ActionOptions options{.source = &orderRoot_->object(), .purchaseText = "CONFIRMATION_BUYOUT_ORDER"};
  ActionResult done = act(command, {.source = options.source, .showsError = false});
  if (isMissingSomething(done.code)) {
    game.SendMetricEvent("buy_missing", {{"reason", "order"}});
    done = co_await buyMissingMaterials(command, options);
  }
  if (!done || !monster()) co_return;
  const bool wasFavorite = monster()->getFavorite();
  if (wasFavorite) act<GameEntityRefreshFavorite>({.showsError = false}, id);
  celebrate(wasFavorite ? SoundMonsterBonusOrderComplete_ : SoundMonsterOrderComplete_);
  if (wasFavorite) UIManager::Instance()->hud->TriggerFavoriteParticles(view().object());
  if (monster()->getLevel() > level) {
    AudioManager::PlaySound(SoundMonsterLevelUp_, AudioManager::SoundContext::ANY);
  }
  showProgress();
}

// --- feeding

void MonsterOrderMenuScript::ToggleMenuState() {
  const bool feeds = menuState_ == MenuState::Order;
  menuState_ = feeds ? MenuState::Feed : MenuState::Order;
  feeds ? fillInventory() : PopulateOrder();  // the player may have less of something now
  if (feeds) {
    orderRoot_->object().setActive(false);
  } else {
    PlayOrderAnimation();
  }
  inventoryRoot_->setActive(true);
  auto& way = inventoryRoot_->require<TweenPosition>();
  way.onFinishedOnce.unsubscribeAll(this);
  if (!feeds) way.onFinishedOnce.subscribe(this, [this] { inventoryRoot_->setActive(false); });
  way.play(feeds);
  inventoryRoot_->require<TweenAlpha>().play(feeds);
  showContextButtons();
}

// What monsters may wish for, most of it first; before that, the costume of this one.
void MonsterOrderMenuScript::fillInventory() {
  const Inventory& vault = GameServerState::Instance().activePlayer->inventory;
  InventoryEntityList gifts;
  for (const InventoryEntityPtr& item : vault.getItemList()) {
    const bool canBeFed = item->entity && item->entity->includeInOrders && item->getInventoryVisible();
    if (canBeFed && item->count > 0) gifts.push_back(item);
  }
  std::ranges::stable_sort(gifts, std::greater(), &InventoryEntity::count);
  const EntityStatic* costume = monster()->CostumeUnlockRequirement();
  const bool canDressUp = costume && !monster()->getCostumeUnlocked() && costume->getCount() > 0 &&
                          !tuning().isSeasonalMonster(monster()->staticData.Id());
  if (canDressUp) gifts.insert(gifts.begin(), vault.hasItem(costume->getDatabaseID()));
  inventory_->Init({}, gifts, this);
}

void MonsterOrderMenuScript::OnInventoryItemDropped(const EntityStatic& item, DraggableUIElement& picture) {
  if (!picture.isLifted()) return;  // the finger has only scrolled the list
  const bool isOver = picture.IsOver(dropZone->object());
  dropZone->setColliderEnabled(false);
  picture.ReturnToOrigin(false);
  if (isOver) give(item);
}

void MonsterOrderMenuScript::give(const EntityStatic& item) {
  if (!monster()) return;
  if (dynamic_cast<const SeasonalCheerStatic*>(&item)) {
    startRoutine(UnlockSeasonalCostume(item));
  } else {
    chooseQuantity(item);
  }
}

void MonsterOrderMenuScript::chooseQuantity(const EntityStatic& item) {
  constexpr int noWarning = -1;
  const auto manager = UIManager::Instance();
  if (monster()->isMaxLevel()) {
    manager->DisplayNotification(
        VykLocalization::getString("NOTIFICATION_ALL_GROWN_UP", {{"{MONSTER_NAME}", monster()->name}}));
    return;
  }
  auto* popup =
      manager->PushMenu<ItemQuantitySelectionPopup>("menu_popup_feed", manager->frontPopupRoot.get());
  if (!popup) return;
  popup->Init(item, 0, truncateTo<int>(item.getCount()), noWarning);
  popup->InitLevelBar(view());
  levelBar_->object().setActive(false);  // the popup has one
  popup->PopEvent.subscribe(this, [this] { levelBar_->object().setActive(true); });
  popup->OnQuantitySelectionConfirm.subscribe(
      this, [this](const EntityStatic& chosen, int quantity) { feed(chosen, quantity); });
}

void MonsterOrderMenuScript::feed(const EntityStatic& item, int quantity) {
  if (!monster()) return;
  const std::int32_t id = item.getDatabaseID();
  if (act<GameMonsterGift>({.showsError = false, .showsGains = false}, monster()->instanceId, id, quantity)) {
    HudPort::current().ItemRemoved({std::make_shared<InventoryEntity>(id, quantity)});
    celebrate(SoundMonsterOrderComplete_);
    showProgress();
  }
  inventory_->RefreshEntry(id);
  if (monster()->isMaxLevel()) ToggleMenuState();
}

Routine<> MonsterOrderMenuScript::UnlockSeasonalCostume(const EntityStatic& item) {
  const std::string text =
      VykLocalization::getString("UNLOCK_SEASONAL_COSTUME_CONFIRM", {{"{MONSTER_NAME}", monster()->name}});
  if (!co_await confirm(text) || !monster()) co_return;
  const std::int32_t id = monster()->instanceId;
  if (!act<GameEntityUnlockCostume>({.showsError = false}, id, item.getDatabaseID(), true)) co_return;
  if (!act<GameEntityCostumeChange>({}, id, true)) co_return;
  celebrate(SoundMonsterBonusOrderComplete_);
  UIManager::Instance()->hud->TriggerCostumeParticles(view().object(), item);
  view().SetCostume(true);
  view().grid->DeselectEntity();
}

// --- what comes of it

void MonsterOrderMenuScript::showProgress() {
  levelBar_->UpdateProgress();
  view().UpdateMonsterGrowth();
}

void MonsterOrderMenuScript::celebrate(const std::shared_ptr<AudioClip>& sound) {
  AudioManager::PlaySound(sound, AudioManager::SoundContext::ANY);
  if (!celebration_) return;
  SceneObject& sparks = celebration_->copy(scene(), &view().WorldHUDRoot());
  sparks.transform().setPosition(view().NotificationOffset() * 0.5f);
  sparks.getOrAdd<ParticleExpiration>();
}

void MonsterOrderMenuScript::showContextButtons() {
  const auto manager = UIManager::Instance();
  if (!manager || !manager->hud) return;
  ContextBarScript& bar = *manager->hud->contextbar_;
  const bool feeds = menuState_ == MenuState::Feed;
  bar.SetButtonVisible("ContextButton_Switch_Feed", !feeds);
  bar.SetButtonVisible("ContextButton_Switch_Order", feeds);
  bar.SetButtonVisible("ContextButton_ResetWant", !feeds && isReady_);
  bar.SetButtonVisible("ContextButton_SpeedUp", !feeds && !isReady_);
  bar.RefreshButtons();
}

}  // namespace quav
