#include "menus/starchart/zodiac_dice_roller.h"

#include <algorithm>

#include "base/clock.h"
#include "base/numbers.h"
#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/sprite_widget.h"
#include "media/sounds/audio_manager.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

bool isStep(const InventoryEntity& reward) { return reward.getDatabaseID() == SpinnerStepID(); }

}  // namespace

// --- ZodiacDie

void ZodiacDie::describe(TypeBuilder<ZodiacDie>& type) {
  type.base<Component>();
  type.fields<&ZodiacDie::clearSfx_>();
  type.needs<&ZodiacDie::landSprite_, &ZodiacDie::amountLabel_>();
}

void ZodiacDie::Init(const InventoryEntity& shown) {
  reward = shown;
  animator_ = object().require<Animator>();
  if (reward.entity) showPicture(*landSprite_, *reward.entity);
  amountLabel_->setText("+" + groupedNumber(reward.count));
}

void ZodiacDie::Roll(int path) { animator_->setInteger("Movement Path", path); }
bool ZodiacDie::ReadyToCollect() const { return animator_->stateName() == "Landed"; }
bool ZodiacDie::isOpen() const { return animator_->stateName() == "Open"; }

Routine<> ZodiacDie::CollectReward() {
  animator_->setTrigger("Collect");
  co_await until([this] { return isOpen(); });
  AudioManager::PlaySound(clearSfx_, AudioManager::SoundContext::MENU);
  const auto manager = UIManager::Instance();
  if (isStep(reward) || !manager) {
    co_await seconds(1);
  } else {
    const InventoryEntityList gain{std::make_shared<InventoryEntity>(reward)};
    const Ref<SceneObject> flying = manager->hud->ItemGained(&object(), gain, false).front();
    co_await until([flying] { return !flying; });
  }
  animator_->setTrigger("Close");
  co_await seconds(0.2);
}

// --- ZodiacDiceRoller

void ZodiacDiceRoller::describe(TypeBuilder<ZodiacDiceRoller>& type) {
  type.base<Component>();
  type.fields<&ZodiacDiceRoller::doubleRewardsSound_, &ZodiacDiceRoller::rollSfx_>();
  type.needs<&ZodiacDiceRoller::dieEndpointRoot_, &ZodiacDiceRoller::doubleRewards_,
             &ZodiacDiceRoller::zodiacDieTemplate_>();
}

void ZodiacDiceRoller::OnCreated() {
  random_.seed(static_cast<unsigned>(engine().clock().calendarMillis()));
  doubleRewards_->setActive(false);
}

Routine<> ZodiacDiceRoller::RollDice(InventoryEntityList rewards) {
  OnDiceRolled();
  throwDice(rewards);
  co_await until([this] {
    return std::ranges::all_of(zodiacDice_, [](const auto& die) { return die->ReadyToCollect(); });
  });

  const auto kind = [](const Ref<ZodiacDie>& die) {
    return std::tuple(isStep(die->reward), !isCoins(die->reward), die->reward.getDatabaseID());
  };
  Dice left = zodiacDice_;
  std::ranges::stable_sort(left, {}, kind);
  if (!left.empty() && kind(left.front()) == kind(left.back())) co_await showDouble();
  while (!left.empty()) {
    const auto others =
        std::ranges::find_if(left, [&](const auto& die) { return kind(die) != kind(left[0]); });
    const Dice group(left.begin(), others);
    left.erase(left.begin(), others);
    co_await collect(group);
  }
  OnDiceAnimationFinished();
}

// Each to a spot of its own, on a way of its own. What lies lower on the screen is nearer.
void ZodiacDiceRoller::throwDice(const InventoryEntityList& rewards) {
  for (const auto& die : std::exchange(zodiacDice_, {})) {
    if (die) die->object().destroy();
  }
  doubleRewards_->setActive(false);
  std::vector<SceneObject*> spots(dieEndpointRoot_->children().begin(), dieEndpointRoot_->children().end());
  std::vector<int> paths{1, 2, 3};
  std::ranges::shuffle(spots, random_);
  std::ranges::shuffle(paths, random_);
  for (std::size_t i = 0; i < std::min({rewards.size(), spots.size(), paths.size()}); ++i) {
    SceneObject& die = zodiacDieTemplate_->copy(scene(), &object());
    die.transform().setWorldPosition(spots[i]->transform().worldPosition());
    die.require<Panel>().sortingOrder = -truncateTo<int>(spots[i]->transform().position().y);
    if (auto* sparks = die.getInChildren<ParticleSystem>(Inactive::include))
      sparks->seed = static_cast<unsigned>(random_());  // or they would fly alike on all
    zodiacDice_.emplace_back(die.require<ZodiacDie>());
    zodiacDice_.back()->Init(*rewards[i]);
    zodiacDice_.back()->Roll(paths[i]);
  }
  AudioManager::PlaySound(rollSfx_, AudioManager::SoundContext::ANY);
}

Routine<> ZodiacDiceRoller::showDouble() {
  co_await seconds(0.2);
  AudioManager::PlaySound(doubleRewardsSound_, AudioManager::SoundContext::ANY);
  doubleRewards_->setActive(true);
  co_await until([this] { return doubleRewards_->require<Animator>().normalizedTime() >= 1; });
}

Routine<> ZodiacDiceRoller::collect(Dice group) {
  std::vector<RoutineHandle> collecting;
  std::int64_t total = 0;
  for (const auto& die : group) {
    collecting.push_back(die->startRoutine(die->CollectReward()));
    total += die->reward.count;
  }
  if (isStep(group.front()->reward)) {
    co_await until([&group] { return group.front()->isOpen(); });
    OnMoveCollected(static_cast<int>(total));
  }
  for (const RoutineHandle& die : collecting) co_await die;
}

}  // namespace quav
