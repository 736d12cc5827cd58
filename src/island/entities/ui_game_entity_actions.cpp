#include <optional>

#include "client/game_server_state.h"
#include "commands/crafting/collecting.h"
#include "commands/entities/favorites.h"
#include "commands/entities/selling.h"
#include "commands/entities/settings.h"
#include "commands/structures/speedups.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/input/input_manager.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/popups/speedup_confirmation_script.h"
#include "localization/vyk_localization.h"
#include "media/midi/midi_track_instance.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/ports/interface_port.h"
#include "model/rules/roles.h"
#include "model/rules/work.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/input_lock.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/confirmation_script.h"

namespace quav {
namespace {

// Out of the way of a question, for as long as the player thinks.
struct HiddenContextBar {
  HiddenContextBar() { HudPort::current().Hide(); }
  HiddenContextBar(const HiddenContextBar&) = delete;
  ~HiddenContextBar() {
    HudPort::current().ShowDefault();
    HudPort::current().Show();
  }
};

}  // namespace

// --- selection

bool UIGameEntity::CanSelect() const { return AllowTouch && !GameServerState::Instance().isVisiting(); }
bool UIGameEntity::IsSelected() const { return grid && grid->SelectedEntity.get() == this; }

void UIGameEntity::Select() {
  if (backKeyIsFree()) AndroidInputRouter::Instance().Register(*this);
  onSelectEvent();
  const auto context = SelectedContext();
  if (context && grid && grid->PreviouslySelectedEntity.get() != this) {
    HudPort::current().QueueContext(context);
  }
  playTapSound();
}

void UIGameEntity::playTapSound() const {
  if (staticData) AudioManager::PlaySound(staticData->SoundOnTap, AudioManager::SoundContext::ENTITY);
}

void UIGameEntity::Deselect() {
  if (isMoving_) StopMoving();
  HudPort::current().ShowDefault();
  CloseActiveMenu();
  onDeselectEvent();
  AndroidInputRouter::Instance().Unregister(*this);
}

bool UIGameEntity::HasMenu() const {
  const auto* menu = ActiveMenu ? ActiveMenu->get<MenuScript>() : nullptr;
  return menu && !menu->isClosing();
}

void UIGameEntity::CloseActiveMenu() {
  const auto menu = std::exchange(ActiveMenu, nullptr);
  if (const auto manager = UIManager::Instance(); manager && menu) manager->PopSpecificMenu(menu.get());
}

MenuScript* UIGameEntity::openMenu(std::string_view menuName) {
  const auto manager = UIManager::Instance();
  auto* menu = manager ? manager->PushMenu<MenuScript>(menuName) : nullptr;
  if (!menu) return nullptr;
  ActiveMenu = menu->object();
  menu->target = object();
  menu->Init();
  return menu;
}

bool UIGameEntity::CanShowSelectedContext() const {
  if (!IsSelected() || !ActiveMenu) return false;
  const auto* menu = ActiveMenu->get<MenuScript>();
  const auto context = SelectedContext();
  return menu && !menu->context && context && HudPort::current().activeContext() != context.get();
}

void UIGameEntity::UpdateActiveContext() {
  HudPort& display = HudPort::current();
  if (grid && grid->MovingEntity.get() == this) {
    if (!movingContext) return grid->CancelPlaceObject();
    if (display.activeContext() != movingContext.get()) display.QueueContext(movingContext);
  } else if (CanShowSelectedContext()) {
    display.QueueContext(SelectedContext());
  }
}

void UIGameEntity::AndroidBackPressed() {
  if (!grid || GameStateManager::Instance().arrivals.TeleportingMonster()) return;
  if (isMoving_) {
    grid->CancelPlaceObject();
    if (GridObj()) grid->AttemptSelectEntity(this);
  } else if (IsSelected()) {
    grid->DeselectEntity();
  } else {
    AndroidInputRouter::Instance().PassOn(*this);
  }
}

// --- moving

void UIGameEntity::OnEntityLifted() {
  StartMoving();
  localFlip_ = instanceItem_ && instanceItem_->getFlip();
}

void UIGameEntity::StartMoving() {
  if (backKeyIsFree()) AndroidInputRouter::Instance().Register(*this);
  isMoving_ = true;
  SetAnimSortingLayer(SortingLayer::movingObjects);
  onStartMovingEvent();
  HudPort::current().fadeProgressBar(*this, false);
}

void UIGameEntity::StopMoving() {
  AndroidInputRouter::Instance().Unregister(*this);
  isMoving_ = false;
  SetAnimSortingLayer(SortingLayer::standard);
  UpdateAnimSortOrder();
  onStopMovingEvent();
  HudPort::current().fadeProgressBar(*this, true);
}

void UIGameEntity::OnEntityPlaced(bool cancelled) {
  StopMoving();
  commitVolume(cancelled);
}

// A second finger makes it wait.
void UIGameEntity::drag() {
  if (!grid) return;
  if (!InputManager::IsTouchDown(0)) {
    dragging = false;
    return grid->dropDragged();
  }
  const bool waits =
      InputManager::IsNewTouchDown(0) || InputManager::IsTouchDown(1) || InputManager::IsNewTouchUp(1);
  if (!waits) grid->dragTo(InputManager::GetTouchDown(0));
}

Routine<bool> UIGameEntity::placeCrafted(const EntityStatic& entry, std::int32_t queueIndex,
                                         bool useLoadingEntity) {
  const GridObject* here = GridObj();
  if (!here) co_return false;
  const Ref<Grid> island = grid;
  const ObjectPlacementArgs placed =
      co_await island->letPlace(entry, here->gridChunk.get(), here->cell, useLoadingEntity);
  if (!placed.Confirmed) co_return false;
  if (!act<GameCraftQueueCollect>({.showsGains = false}, InstanceId(), queueIndex)) {
    island->CancelPlaceGameEntity();
    co_return false;
  }
  island->PurchaseNewEntity(placed);  // out of the player's stock
  co_return placed.Ent&& placed.Ent->InstanceItem();
}

// --- selling

void UIGameEntity::SellEntity() { startRoutine(sell()); }

Routine<> UIGameEntity::sell() {
  GameServerState& game = GameServerState::Instance();
  const auto sale = game.command<GameEntitySell>(InstanceId());
  game.applyBestOffer(*sale);
  const ValidationCode code = game.commandValidate(*sale);
  if (code == ValidationCode::LAST_ENTITY_OF_TYPE) {
    const std::string text = VykLocalization::getString(
        "ERROR_LAST_ENTITY_OF_TYPE", {{"{ENTITY_TYPE}", VykLocalization::getString("TYPE_MONSTER")}});
    InterfacePort::current().DisplayNotification(text);
  } else if (code != ValidationCode::SUCCESS) {
    tellRefusal(code, *sale);
  }
  const Ref<Grid> island = grid;
  island->CancelPlaceObject();
  island->DeselectEntity();
  if (code != ValidationCode::SUCCESS) co_return;

  const auto* monster = dynamic_cast<const Monster*>(instanceItem_.get());
  const bool hasCostume = monster && monster->getCostumeUnlocked();
  std::string text = VykLocalization::getString(hasCostume ? "CONFIRMATION_SELL_MONSTER_WITH_COSTUME"
                                                           : "CONFIRMATION_SELL_MSG");
  if (const InventoryEntityList rewards = sale->reward(*game.activePlayer); !rewards.empty()) {
    text = filled(text, {{"{MONSTER_NAME}", EntityName()}, {"{SELL_PRICE}", amountText(*rewards.front())}});
  }
  const HiddenContextBar hidden;
  if (!co_await confirm(text) || !island) co_return;
  const bool isFavorite = monster && monster->getFavorite();
  island->SellGameEntity(*this, sale);
  constexpr std::int32_t nobodyLeaves = 0;  // any more
  if (isFavorite) game.tryCommand(game.command<GameEntityRefreshFavorite>(nobodyLeaves));
}

// --- speeding up

void UIGameEntity::ConfirmSpeedUp() {
  ServerTime completionTime;
  if (const auto* structure = dynamic_cast<const Structure*>(instanceItem_.get())) {
    const CraftingProgress progress = craftingProgress(*structure, GameServerState::Instance().getTime());
    completionTime = progress.currentStart;
    completionTime.addSeconds(progress.currentRequired);
  }
  ShowSpeedUpConfirmation(completionTime);
}

namespace {

// A full sync may give the entity another view while the advertisement runs.
Routine<> watchToSpeedUp(Grid& island, std::int32_t id, std::shared_ptr<ServerCommand> command) {
  const auto isEarned = std::make_shared<std::optional<bool>>();
  {
    const InputLock lock;
    MenuSurroundings::current().showAd(SpeedupConfirmationScript::adPlacement,
                                       [isEarned](bool earned) { *isEarned = earned; });
    co_await until([isEarned] { return isEarned->has_value(); });
  }
  if (!isEarned->value()) co_return;
  command->when = GameServerState::Instance().getTime();
  if (UIGameEntity* view = island.view(id)) {
    view->SpeedUp(command);
  } else {
    act(command);
  }
}

}  // namespace

void UIGameEntity::ShowSpeedUpConfirmation(ServerTime completionTime, std::int32_t index) {
  // Of the server's catalogue: nobody can pay for its work.
  constexpr std::int32_t waitsForVideos = 692;
  const bool isPayable = EntityId() != waitsForVideos;
  const bool isAll = index == SpeedupConfirmationScript::allItems;
  GameServerState& game = GameServerState::Instance();
  const auto command = game.command<GameStructureSpeedup>(InstanceId(), index);
  game.applyBestOffer(*command);
  const InventoryEntityList costs = command->cost(*game.activePlayer);
  const std::string amount = costs.empty() ? "" : std::to_string(costs.front()->count);
  std::string text =
      VykLocalization::getString(isAll       ? "STRUCTURE_SPEED_UP_ALL"
                                 : isPayable ? "CONFIRMATION_SPEED_UP_STRUCTURE"
                                             : "CONFIRMATION_SPEED_UP_STRUCTURE_VIDEO",
                                 {{"{AD_SPEEDUP_TIME}", std::to_string(tuning().adCoinTimer / 60)}});
  if (!costs.empty()) {
    const EntityStatic* currency = costs.front()->entity;
    text = filled(text, {{isAll ? "{NUMBER}" : "{CURRENCY_AMOUNT}", amount},
                         {"{CURRENCY_TYPE}", currency ? nameOf(*currency) : ""}});
  }
  const auto manager = UIManager::Instance();
  auto* popup = manager->PushMenu<SpeedupConfirmationScript>(isAll       ? "menu_popup_speedup_all"
                                                             : isPayable ? "menu_popup_speedup"
                                                                         : "menu_popup_speedup_no_diamonds",
                                                             manager->frontPopupRoot.get());
  if (!popup) return;
  popup->Init(InstanceId(), text, completionTime, index);
  popup->price->setText(amount);
  // The entity may have another view by the time of the answer.
  popup->SpeedupConfirmationSubmitted.subscribe(
      popup, [id = InstanceId(), command, isAll](auto&, const auto& answer) {
        const Ref<Grid>& island = GameStateManager::Instance().grid;
        UIGameEntity* view = island && answer.confirmed ? island->view(id) : nullptr;
        if (!view) return;
        const bool isVideo = answer.speedupOption == SpeedupConfirmationScript::SpeedupOption::VIDEO;
        if (isVideo) {
          island->startRoutine(watchToSpeedUp(*island, id, answer.command));
        } else {
          view->SpeedUp(answer.command, command);
        }
        if (isVideo || !isAll) view->OnSpeedUpConfirmation();  // whoever has paid for all of it collects it
      });
  playErrorSound();
}

void UIGameEntity::SpeedUp(const std::shared_ptr<ServerCommand>& command,
                           const std::shared_ptr<const ServerCommand>& promised) {
  if (!act(command, {.promised = promised})) return;
  const auto context = SelectedContext();
  if (IsSelected() && context && HudPort::current().activeContext() != context.get()) {
    HudPort::current().QueueContext(context);
  }
}

// --- its part in the song

bool UIGameEntity::isMuted() const { return instanceItem_ && instanceItem_->getMuted(); }
int UIGameEntity::getVolume() const { return instanceItem_ ? instanceItem_->volume : 100; }

void UIGameEntity::setMute(bool mute) {
  if (!GameServerState::Instance().isVisiting() &&
      !act<GameEntityMute>({.showsError = false}, InstanceId(), mute ? 1 : 0, false)) {
    return;
  }
  RefreshMidiState();
}

void UIGameEntity::setVolume(int volume) {
  if (GameServerState::Instance().isVisiting()) return;
  uiVolume_ = volume;
  if (auto* singer = object().getInChildren<MidiTrackInstance>(Inactive::include)) {
    singer->setMuted(isMuted());
    singer->setVolume(static_cast<float>(volume) / 100);
  }
}

void UIGameEntity::commitVolume(bool cancel) {
  if (!cancel && instanceItem_ && uiVolume_ != getVolume() && !GameServerState::Instance().isVisiting()) {
    act<GameEntityMute>({.showsError = false}, InstanceId(), uiVolume_, true);
  }
  RefreshMidiState();
}

void UIGameEntity::RefreshMidiState() {
  if (instanceItem_) setVolume(getVolume());
}

}  // namespace quav
