#include "island/popups/hatch_monster_menu_script.h"

#include "client/game_server_state.h"
#include "commands/crafting/selling.h"
#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/content/obj_load_request.h"
#include "island/structures/ui_hatchery.h"
#include "localization/vyk_localization.h"
#include "media/sync_midi_anim.h"
#include "model/catalogue/entities/monster_data_island.h"
#include "model/catalogue/entities/monster_island_data_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/player_state.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/fitted_animation.h"

namespace quav {
namespace {

std::string about(const MonsterStatic& monster, const char* key) {
  return VykLocalization::getString(key, {{"{MONSTER_SPECIES}", nameOf(monster)}});
}

}  // namespace

void HatchMonsterMenuScript::describe(TypeBuilder<HatchMonsterMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&HatchMonsterMenuScript::placeButton, &HatchMonsterMenuScript::sellButton,
             &HatchMonsterMenuScript::shareButton, &HatchMonsterMenuScript::notificationText_,
             &HatchMonsterMenuScript::headline_, &HatchMonsterMenuScript::objectAnim_,
             &HatchMonsterMenuScript::topHalf_, &HatchMonsterMenuScript::bottomHalf_>();
  type.operation("ShowNewcomer", &HatchMonsterMenuScript::ShowNewcomer);
  type.operation("Hurry", &HatchMonsterMenuScript::Hurry);
  type.operation("HatchCompletedMonster", &HatchMonsterMenuScript::HatchCompletedMonster);
  type.operation("SellCompletedMonster", &HatchMonsterMenuScript::SellCompletedMonster);
  type.operation("ShareCompletedMonster", &HatchMonsterMenuScript::ShareCompletedMonster);
}

void HatchMonsterMenuScript::Init(const MonsterStatic& monster, std::int32_t eggIndex) {
  Init();
  ScaleToScreen();
  monsterStatic_ = &monster;
  index_ = eggIndex;
  notificationText_->setText(about(monster, "CONFIRMATION_MONSTER_HATCH"));
  for (const Ref<SpriteWidget>& half : {topHalf_, bottomHalf_}) half->setSprite(monster.Egg);
  const bool isKnown = std::ranges::any_of(
      GameServerState::Instance().activePlayer->getIslandItems(MenuSurroundings::current().currentIsland()),
      [&](const auto& item) { return item->staticData.Object() == &monster; });
  if (isKnown) headline_->setText(VykLocalization::getString("HATCHED_KNOWN_VOICE"));
}

void HatchMonsterMenuScript::ShowNewcomer() {
  if (std::exchange(isShown_, true)) return;
  objectAnim_->ShowMonster(*monsterStatic_);
  startRoutine(sing());
}

Routine<> HatchMonsterMenuScript::sing() {
  constexpr int bars = 2;
  constexpr float loudness = 1.6f;  // for once in front of the others
  const auto* here = monsterStatic_->getMonsterIslandData(MenuSurroundings::current().currentIsland());
  const auto voice = here ? co_await WaitForObjLoadRequest(here->IslandMonsterData) : nullptr;
  co_await until([this] { return !objectAnim_->isLoading(); });
  if (voice && voice->NoteConfig && voice->AnimConfig && !isAsking_) {
    SceneObject& singer = objectAnim_->picture();
    auto& part = singer.add<MidiTrackInstance>();
    part.NoteConfig = *voice->NoteConfig;
    part.AnimConfig = *voice->AnimConfig;
    part.place = target;
    part.setVolume(loudness);
    part.Init();
    singer.add<SyncMidiAnim>().DefaultAnimData = voice->DefaultAnimation;
    co_await seconds(part.singAlone(bars));
  }
  ask();
}

void HatchMonsterMenuScript::Hurry() {
  ShowNewcomer();
  ask();
}

// Not while it leaves, or it would stay for ever.
void HatchMonsterMenuScript::ask() {
  if (!isClosing() && !std::exchange(isAsking_, true)) animator->setTrigger("Sung");
}

void HatchMonsterMenuScript::HatchCompletedMonster() {
  if (!target || isClosing()) return;
  const Ref<UIHatchery> hatchery = target->require<UIHatchery>();
  Button::setAllUsable(object(), false);
  ConfirmationSubmitted(*this, {.confirmed = true});
  CloseMenu();
  if (hatchery) hatchery->HatchCompletedMonster(index_);
}

Routine<> HatchMonsterMenuScript::sell() {
  if (!target || isClosing()) co_return;
  GameServerState& game = GameServerState::Instance();
  const auto sale = game.command<GameCraftQueueSell>(target->require<UIHatchery>().InstanceId(), index_);
  game.applyBestOffer(*sale);
  if (!game.isValidCommand(*sale, false)) co_return;
  const InventoryEntityList price = sale->reward(*game.activePlayer);
  if (price.empty()) co_return;
  const std::string text = VykLocalization::getString(
      "CONFIRMATION_SELL_MSG",
      {{"{MONSTER_NAME}", nameOf(*monsterStatic_)}, {"{SELL_PRICE}", amountText(*price.front())}});
  if (!co_await confirm(text) || !target) co_return;
  target->require<UIHatchery>().SellCompletedMonster(sale);
  UIManager::Instance()->PopAll();
}

void HatchMonsterMenuScript::ShareCompletedMonster() {
  engine().platform().links().share(about(*monsterStatic_, "SOCIAL_MESSAGE_BREED"));
}

}  // namespace quav
