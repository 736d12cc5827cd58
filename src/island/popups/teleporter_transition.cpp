#include "island/popups/teleporter_transition.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/animator/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/player/entities/monster.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/fitted_animation.h"

namespace quav {

void TeleporterTransition::describe(TypeBuilder<TeleporterTransition>& type) {
  using This = TeleporterTransition;
  type.base<Component>();
  type.needs<&This::babyAnim_, &This::adultAnim_, &This::monsterTransitionInfo_, &This::islandSprite_,
             &This::nextButton_>();
  type.operation("BeginLoad", &This::BeginLoad);
  type.operation("StepForward", &This::StepForward);
  type.operation("TransitionDone", &This::TransitionDone);
}

void TeleporterTransition::OnCreated() {
  animator_ = object().require<Animator>();
  lock_.emplace();
  nextButton_->setUsable(false, Change::atOnce);
  if (auto* sound = object().get<AudioSource>()) sound->mute = !AudioManager::CanPlaySound();
}

void TeleporterTransition::TransitionToIsland(std::int32_t teleporterId, const Monster& monster,
                                              std::int32_t islandId) {
  teleporterId_ = teleporterId;
  monsterId_ = monster.instanceId;
  islandId_ = islandId;
  const MonsterStatic& kind = *monster.getMonsterStatic();
  const auto* island = GameServerState::Instance().getStaticData()->islandContainer(islandId);
  monsterTransitionInfo_->setText(VykLocalization::getString(
      "TELEPORT_TRANSITION_INFO",
      {{"{MONSTER}", nameOf(kind)},
       {"{ISLAND}", island ? VykLocalization::getString(island->IslandInfo->islandName) : ""}}));
  if (island) showPicture(*islandSprite_, island->MapIcon);
  babyAnim_->ShowMonster(kind, monster.costumeEquipped, coreIslandId());
  adultAnim_->ShowMonster(kind, false, islandId);
  startRoutine(showLooks());
}

Routine<> TeleporterTransition::showLooks() {
  co_await until([this] { return !babyAnim_->isLoading() && !adultAnim_->isLoading(); });
  animator_->setTrigger("TransitionIn");
}

// Whatever becomes of the island, the player can go on.
Routine<> TeleporterTransition::load() {
  Log::info("TELEPORTER TRANSITION: Beginning load.");
  GameStateManager::Instance().arrivals.TeleportMonster(teleporterId_, monsterId_, islandId_);
  co_await until([] { return !GameStateManager::Instance().isLoading(); });
  Log::info("TELEPORTER TRANSITION: Load complete.");
  animator_->setBool("IslandLoaded", true);
  nextButton_->setUsable(true);
  lock_.reset();
}

void TeleporterTransition::StepForward() {
  animator_->setBool("StepForward", true);
  nextButton_->setUsable(false);
  lock_.emplace();
}

void TeleporterTransition::TransitionDone() {
  Log::info("TELEPORTER TRANSITION: Popping.");
  object().destroy();
}

}  // namespace quav
