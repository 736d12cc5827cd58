#include "menus/hud/level_display.h"

#include <algorithm>

#include "base/containers.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite_widget.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "menus/goals/level_up_menu_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/levels.h"
#include "model/rules/roles.h"
#include "ui/core/input_lock.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

constexpr double tweenTime = 1, timeToNextLevel = 0.5;

const PlayerState& player() { return *GameServerState::Instance().activePlayer; }
std::int32_t highestLevel() { return tuning().maxPlayerLevel; }
bool isHighest(std::int32_t level) { return level >= highestLevel(); }

float partOfLevel() {
  const std::int32_t needed = xpToLevel(player());
  return needed > 0 ? static_cast<float>(player().inventory.count(XPID())) / static_cast<float>(needed) : 0;
}

void markNewEntries(std::int32_t level) {
  const GameServerState& game = GameServerState::Instance();
  for (const auto& [id, entry] : game.getStaticData()->itemList()) {
    if (entry->level == level && entry->storeVisible && !entry->isLocked) {
      playerOptions().SetEntityNew(*entry, true);
    }
  }
}

}  // namespace

void LevelDisplay::describe(TypeBuilder<LevelDisplay>& type) {
  type.base<Component>();
  type.fields<&LevelDisplay::enableLevelUpMenu>();
  type.needs<&LevelDisplay::levelLabel_, &LevelDisplay::xpLabel_, &LevelDisplay::xpBar_,
             &LevelDisplay::leadingSprite_, &LevelDisplay::levelBump_>();
}

void LevelDisplay::showLevel(std::int32_t level) {
  shownLevel_ = isHighest(level) ? std::nullopt : std::optional(level);
  levelLabel_->setText(shownLevel_ ? std::to_string(level) : VykLocalization::getString("LABEL_MAX_LEVEL"));
}

void LevelDisplay::reset() {
  startTime_.reset();
  celebrated_.clear();
  xpBar_->setValue(0);
  showLevel(isHighest(player().info.level) ? highestLevel() : 0);
}

void LevelDisplay::SetXpImmediate() {
  startTime_.reset();
  const std::int32_t level = player().info.level;
  showLevel(level);
  xpBar_->setValue(isHighest(level) ? 0 : partOfLevel());
  updateXpValueLabel();
}

void LevelDisplay::TweenXp() {
  const std::int32_t level = player().info.level;
  if (!shownLevel_) {
    if (isHighest(level)) xpBar_->setValue(0);
  } else if (*shownLevel_ == 0 || *shownLevel_ > level) {
    xpBar_->setValue(partOfLevel());
  } else {
    newLevel_ = std::min(level, highestLevel());
    for (std::int32_t next = *shownLevel_ + 1; next <= newLevel_; ++next)
      playerOptions().SetUncelebrated(next, true);
    percentComplete_ = std::min(isHighest(level) ? 0 : partOfLevel(), 1.0f);
    startCompletion_ = xpBar_->value();
    startTime_ = engine().time();
    updateLeadingSprite();
  }
  updateXpValueLabel();
}

// What the bar has reached, and what somebody left before seeing it. Whoever places something, or is about to
// choose it in a menu, finishes there first.
void LevelDisplay::celebrate() {
  const GameStateManager& world = GameStateManager::Instance();
  const auto menus = UIManager::Instance();
  if (world.isLoading() || InputLock::isHeld() || TutorialPort::current().isTeaching() || !menus ||
      menus->ActiveMenus() > 0 || (world.grid && world.grid->MovingEntity))
    return;
  for (const std::int32_t level : playerOptions().uncelebratedLevels) {
    const bool isReached = !shownLevel_ || level <= *shownLevel_;
    if (isReached && !contains(celebrated_, level) && LevelUpMenuScript::celebrate(level))
      celebrated_.push_back(level);
  }
}

void LevelDisplay::OnFrame() {
  if (enableLevelUpMenu) celebrate();
  if (!startTime_) return;
  if (!shownLevel_ || *shownLevel_ > newLevel_) {
    leadingSprite_->setFillAmount(0);
    return SetXpImmediate();
  }
  const bool isLast = *shownLevel_ == newLevel_;
  const double elapsed = engine().time() - *startTime_;
  const auto done =
      static_cast<float>(std::clamp(elapsed / (isLast ? tweenTime : timeToNextLevel), 0.0, 1.0));
  const float goal = isLast ? percentComplete_ : 1;
  // The end itself, which a sum of parts might miss.
  xpBar_->setValue(done == 1 ? goal : startCompletion_ + (goal - startCompletion_) * done);
  if (isLast) {
    updateXpValueLabel();
    if (done == 1) startTime_.reset();
  } else if (done == 1) {
    reachNextLevel();
  }
}

void LevelDisplay::reachNextLevel() {
  const std::int32_t level = *shownLevel_ + 1;
  showLevel(level);
  xpBar_->setValue(0);
  updateXpValueLabel();
  levelBump_->playFromStart();
  startCompletion_ = 0;
  startTime_ = shownLevel_ ? std::optional(engine().time()) : std::nullopt;
  if (shownLevel_) markNewEntries(level);
  updateLeadingSprite();
}

void LevelDisplay::updateXpValueLabel() {
  if (isHighest(player().info.level)) {
    return xpLabel_->setText(VykLocalization::getString("LABEL_MAX_LEVEL"));
  }
  const std::int32_t needed = xpToLevel(player());
  const double shown = static_cast<double>(xpBar_->value()) * needed;
  xpLabel_->setText(groupedNumber(truncateTo<std::int64_t>(roundHalfEven(shown))) + " / " +
                    groupedNumber(needed));
}

// Where the bar is heading.
void LevelDisplay::updateLeadingSprite() {
  leadingSprite_->setFillAmount(!shownLevel_ ? 0 : *shownLevel_ == newLevel_ ? percentComplete_ : 1);
}

}  // namespace quav
