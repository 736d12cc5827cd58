#include "island/entities/ui_monster.h"

#include <algorithm>

#include "base/log.h"
#include "client/game_server_state.h"
#include "commands/entities/collecting.h"
#include "commands/entities/settings.h"
#include "commands/orders/ordering.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "island/game_state_manager.h"
#include "island/overlay/notification_icon.h"
#include "localization/vyk_localization.h"
#include "media/midi/midi_track_instance.h"
#include "media/sounds/audio_manager.h"
#include "media/sync_midi_anim.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/entities/monster_island_data_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "model/rules/coins.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/tutorial_port.h"
#include "ui/popups/confirmation_script.h"
#include "ui/widgets/followers.h"

namespace quav {
namespace {

bool isOnCoreIsland() { return GameStateManager::Instance().GetCurrentIslandId() == coreIslandId(); }

}  // namespace

void UIMonster::describe(TypeBuilder<UIMonster>& type) {
  type.base<UIGameEntity>();
  type.needs<&UIMonster::displayObject_>();
  type.fields<&UIMonster::minGrowthScale_, &UIMonster::maxGrowthScale_, &UIMonster::maxGrowthLevel_,
              &UIMonster::satelliteContext_, &UIMonster::coinCollectIconTemplate_,
              &UIMonster::orderReadyIconTemplate_, &UIMonster::monsterBonusIconTemplate_>();
  type.operation("CollectCoin", &UIMonster::collectAloud);
}

const Monster* UIMonster::monster() const { return dynamic_cast<const Monster*>(InstanceItem().get()); }
const MonsterStatic& UIMonster::kind() const { return dynamic_cast<const MonsterStatic&>(*staticData); }

// --- its looks and its voice

void UIMonster::Init(const EntityStatic& entry) {
  UIGameEntity::Init(entry);
  Log::info("UIMonster Init: {}", entry.entityName);
  UpdateMonsterGrowth();
  const auto* here = kind().getMonsterIslandData(GameStateManager::Instance().GetCurrentIslandId());
  if (!here) return;
  presentation_.startRequest(
      this, here->IslandMonsterData,
      [this, loading = grid->StartAsyncLoad()](const auto& reference, const auto& loaded) {
        if (loaded) presentationLoaded(reference, loaded);
      });
}

void UIMonster::presentationLoaded(const ObjectRef<MonsterDataIsland>& reference,
                                   const std::shared_ptr<MonsterDataIsland>& loaded) {
  monsterIsland_ = loaded;
  monsterIslandRefList_.Add(reference);
  auto& singer = displayObject_->require<MidiTrackInstance>();
  if (loaded->NoteConfig) singer.NoteConfig = *loaded->NoteConfig;
  chooseMoves();
  singer.setMuted(isMuted());
  singer.setVolume(static_cast<float>(getVolume()) / 100);
  singer.Init();
  refreshSleepAnimState();
  if (ActivePlaceholder) hideBehindPlaceholder();
}

void UIMonster::chooseMoves() {
  const bool isSeasonal = isWearingCostume_ && monsterIsland_->HasSeasonalCostume();
  const auto& moves = isSeasonal ? monsterIsland_->SeasonalAnimConfig : monsterIsland_->AnimConfig;
  if (moves) displayObject_->require<MidiTrackInstance>().AnimConfig = *moves;
}

std::shared_ptr<AnimData2D> UIMonster::GetDefaultAnim() const {
  return monsterIsland_ ? monsterIsland_->GetDefaultAnimation(isWearingCostume_) : nullptr;
}

// Awake it moves with the song, asleep by itself.
void UIMonster::refreshSleepAnimState() {
  if (!monsterIsland_) return;
  auto& moves = displayObject_->require<SyncMidiAnim>();
  const auto& sleep = monsterIsland_->GetSleepAnimation(isWearingCostume_);
  if (isMuted() && sleep) {
    moves.Rest(sleep);
  } else {
    moves.DefaultAnimData = GetDefaultAnim();
    moves.RefreshAnimation(moves.DefaultAnimData);
  }
}

void UIMonster::setMute(bool mute) {
  UIGameEntity::setMute(mute);
  refreshSleepAnimState();
}

std::shared_ptr<const void> UIMonster::takeNap() {
  if (auto nap = nap_.lock()) return nap;
  const std::shared_ptr<const void> nap(new char, [self = Ref(this)](const char* held) {
    delete held;
    if (self) self->startRoutine(self->wakeUp());
  });
  nap_ = nap;
  refreshSong();
  return nap;
}

// Whoever held it may be gone with a whole scene, in which nothing new can be made.
Routine<> UIMonster::wakeUp() {
  co_await nextFrame();
  refreshSong();
}

void UIMonster::refreshSong() {
  RefreshMidiState();
  refreshSleepAnimState();
}

void UIMonster::SetCostume(bool wears) {
  if (!monsterIsland_) return;
  isWearingCostume_ = wears;
  chooseMoves();
  refreshSleepAnimState();
}

AnimRenderer2D* UIMonster::GetAnimRenderer() const { return displayObject_->get<AnimRenderer2D>(); }

void UIMonster::UpdateMonsterGrowth() {
  growth_ = 1;
  if (isOnCoreIsland()) {
    const float part = static_cast<float>(monster() ? monster()->getLevel() : 1) / maxGrowthLevel_;
    growth_ = std::clamp(minGrowthScale_ + (maxGrowthScale_ - minGrowthScale_) * part, minGrowthScale_,
                         maxGrowthScale_);
  }
  UpdateAnimScale();
  standOnGround();
}

void UIMonster::UpdateAnimScale() {
  UIGameEntity::UpdateAnimScale();
  Transform& place = displayObject_->transform();
  place.setScale(place.scale() * growth_);
}

// --- its life

void UIMonster::setInstanceItem(WorldEntityPtr item) {
  UIGameEntity::setInstanceItem(std::move(item));
  isWearingCostume_ = monster() && monster()->costumeEquipped;
  UpdateMonsterGrowth();
}

void UIMonster::InitOnGrid(GridObject& place) {
  UIGameEntity::InitOnGrid(place);
  grid->RegisterCollectableEntities(*this);
  if (monster() && monster()->name.empty() && !GameServerState::Instance().isVisiting()) {
    act<GameEntityRename>({}, InstanceId(), std::optional<std::string>());
  }
}

void UIMonster::OnDestroyed() {
  monsterIslandRefList_.Unload();
  if (grid) grid->UnregisterCollectableEntites(*this);
  UIGameEntity::OnDestroyed();
}

void UIMonster::Tick() {
  UIGameEntity::Tick();
  const bool hasIcon = AnimationsLoaded && InitializedOnGrid && !ActivePlaceholder;
  if (hasIcon && fittingIcon() != icon_) CreateNotificationObject();
}

// --- its icon

const std::shared_ptr<Template>& UIMonster::fittingIcon() const {
  static const std::shared_ptr<Template> none;
  if (!monster() || monster()->isBusy()) return none;
  if (isCollectableHourly()) return coinCollectIconTemplate_;
  if (!isOnCoreIsland()) return none;
  return monster()->getFavorite() ? monsterBonusIconTemplate_ : orderReadyIconTemplate_;
}

void UIMonster::CreateNotificationObject() {
  DestroyNotification();
  icon_ = fittingIcon();
  if (!icon_) return;
  SceneObject& icon = icon_->copy(scene(), &WorldHUDRoot());
  icon.require<NotificationIcon>().Init(*this);
  RegisterNotification(icon);
}

// --- coins

bool UIMonster::isCollectableHourly() const {
  const GameServerState& game = GameServerState::Instance();
  if (game.isVisiting()) return false;  // a friend's monster may have the number of one at home
  return monster() && hasSungAnHour(*monster(), game.getTime()) && !TutorialPort::current().isTeaching() &&
         IsCollectable(*game.activePlayer, InstanceId(), game.getTime()) == ValidationCode::SUCCESS;
}

std::int64_t UIMonster::TotalCollectableCoins() const {
  if (!isCollectableHourly()) return 0;
  const GameServerState& game = GameServerState::Instance();
  std::int64_t total = 0;
  for (const auto& coins : collectableCoins(*game.activePlayer, InstanceId(), game.getTime())) {
    total += coins->count;
  }
  return total;
}

void UIMonster::CollectCoin(bool silentCollect) {
  const auto done = act<GameEntityCollect>({.showsError = false, .showsGains = false}, InstanceId());
  if (!done) return;
  HudPort::current().ItemsGained({{done.rewards, &WorldHUDRoot(), silentCollect}});
  CreateNotificationObject();
}

// --- what the player does with it

void UIMonster::Select() {
  if (!AllowTouch) return;
  if (isCollectableHourly() && grid->PreviouslySelectedEntity.get() != this) {
    CollectCoin(false);
    return grid->DeselectEntity();
  }
  UIGameEntity::Select();
  if (!isOnCoreIsland()) {
    if (const auto* focus = object().get<UIFocusEntity>()) focus->Focus(object());
  } else if (!HasMenu()) {  // whose wish is open already stands where it can be read
    openMenu("menu_monster_order");
  }
}

// Where the catalogue names none, a short note of its own, F or C if it has one: these fit what the others
// sing.
void UIMonster::playTapSound() const {
  constexpr double brief = 0.5;
  const auto* voice = monsterIsland_ && monsterIsland_->NoteConfig ? &*monsterIsland_->NoteConfig : nullptr;
  if (!voice || voice->notes.empty() || kind().SoundOnTap) return UIGameEntity::playTapSound();
  const auto fitting = std::ranges::min_element(voice->notes, {}, [](const MidiNoteConfig& note) {
    constexpr int f = 5, c = 0;
    const int key = note.note % 12;
    return key == f ? 0 : key == c ? 1 : 2;
  });
  AudioManager::PlayBriefly(fitting->instrument, AudioManager::SoundContext::ENTITY, brief);
}

void UIMonster::ShowGiftMenu() {
  UIGameEntity::Select();
  if (MenuScript* menu = openMenu("menu_monster_order")) menu->object().send("ToggleMenuState");
}

std::shared_ptr<ContextStatic> UIMonster::SelectedContext() const {
  return isOnCoreIsland() ? selectedContext : satelliteContext_;
}

void UIMonster::ConfirmSpeedUp() {
  const auto order = monster() ? getUIOrder(*monster()) : nullptr;
  if (order) ShowSpeedUpConfirmation(order->timer.start);
}

void UIMonster::RequestNewOrder() { startRoutine(requestNewOrder()); }

Routine<> UIMonster::requestNewOrder() {
  if (!co_await confirm(VykLocalization::getString("NEW_ORDER_CONFIRM"))) co_return;
  CollectCoin(false);  // while it thinks of another wish, its coins begin anew
  act<GameOrderCancel>({}, InstanceId());
}

// --- away, with something in its place

void UIMonster::OnReplacedWithPlaceholder(SceneObject& placeholder) {
  UIGameEntity::OnReplacedWithPlaceholder(placeholder);
  DestroyNotification();
  icon_ = nullptr;
  grid->UnregisterCollectableEntites(*this);
  if (monsterIsland_) hideBehindPlaceholder();
}

void UIMonster::hideBehindPlaceholder() {
  if (!isMuted()) setMute(true);
  displayObject_->setActive(false);
}

void UIMonster::OnPlaceholderDestroyed() {
  displayObject_->setActive(true);
  grid->RegisterCollectableEntities(*this);
  UIGameEntity::OnPlaceholderDestroyed();
  if (monsterIsland_) setMute(false);
}

}  // namespace quav
