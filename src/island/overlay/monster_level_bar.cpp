#include "island/overlay/monster_level_bar.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/widget.h"
#include "island/entities/ui_game_entity.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/player/entities/monster.h"
#include "model/rules/roles.h"
#include "ui/widgets/followers.h"

namespace quav {
namespace {

// The monster's level with that much more experience.
double levelWith(const Monster& monster, std::int64_t moreXp) {
  const MonsterStatic* definition = monster.getMonsterStatic();
  const XPTable* table = definition ? static_cast<const XPTable*>(definition->xpTable) : nullptr;
  const std::int32_t highest = tuning().maxMonsterLevel;
  std::int64_t xp = monster.xp + std::max<std::int64_t>(moreXp, 0);
  std::int32_t level = monster.getLevel();
  for (; level < highest; ++level) {
    const std::int64_t needed = table ? table->tableInt(level) : 0;
    if (needed <= 0) return level;
    if (xp < needed) return level + static_cast<double>(xp) / static_cast<double>(needed);
    xp -= needed;
  }
  return highest;
}

}  // namespace

// --- Run

void MonsterLevelBar::Run::start(double newGoal) {
  goal = newGoal;
  speed = std::abs(stop() - shown);
}

double MonsterLevelBar::Run::stop() const {
  return goal > shown ? std::min(goal, std::floor(shown) + 1) : std::max(goal, std::ceil(shown) - 1);
}

void MonsterLevelBar::Run::step(double delta) {
  constexpr double waysPerSecond = 2;
  if (isOver()) return;
  const double next = stop(), way = speed * waysPerSecond * delta;
  if (std::abs(next - shown) > way) {
    shown += next > shown ? way : -way;
  } else {
    shown = next;
    speed = std::abs(stop() - shown);
  }
}

// --- MonsterLevelBar

void MonsterLevelBar::describe(TypeBuilder<MonsterLevelBar>& type) {
  type.base<Component>();
  type.fields<&MonsterLevelBar::levelUpParticleTemplate_>();
  type.needs<&MonsterLevelBar::progressBar_, &MonsterLevelBar::leadingFill_, &MonsterLevelBar::levelLabel_>();
}

const Monster* MonsterLevelBar::monster() const {
  return target_ ? dynamic_cast<const Monster*>(target_->InstanceItem().get()) : nullptr;
}

void MonsterLevelBar::Init(UIGameEntity& view, bool hide, bool follow) {
  target_ = view;
  leadingXp_ = 0;
  if (monster()) progress_.shown = leading_.shown = levelWith(*monster(), 0);
  if (follow) object().getOrAdd<UIFollowAnimNode>().Init(view.object(), "controlpoint_statusbar");
  if (hide) object().require<Widget>().setAlpha(0);
  UpdateProgress();
  show();
}

void MonsterLevelBar::UpdateProgress() {
  if (!monster()) return;
  progress_.start(levelWith(*monster(), 0));
  TweenStarted();
  UpdateLeadingProgress(leadingXp_);
}

void MonsterLevelBar::UpdateLeadingProgress(std::int64_t xp) {
  leadingXp_ = xp;
  if (!monster()) return;
  leading_.start(levelWith(*monster(), xp));
  LeadingTweenStarted();
}

void MonsterLevelBar::OnFrame() {
  const bool isMain = !progress_.isOver();
  Run& run = isMain ? progress_ : leading_;
  if (run.isOver()) return;
  const double before = std::floor(run.shown);
  run.step(engine().delta());
  if (isMain && std::floor(run.shown) > before) sparkle();
  // What the monster has gained is no preview any more.
  if (isMain) leading_.shown = std::max(leading_.shown, progress_.shown);
  show();
  if (run.isOver()) isMain ? TweenComplete() : LeadingTweenComplete();
}

void MonsterLevelBar::sparkle() {
  if (!levelUpParticleTemplate_ || !target_) return;
  SceneObject& sparks = levelUpParticleTemplate_->copy(scene(), &target_->object());
  sparks.transform().setWorldPosition(target_->object().transform().worldPosition() +
                                      target_->CameraCenterOffset());
}

void MonsterLevelBar::show() {
  const double highest = tuning().maxMonsterLevel, level = std::floor(leading_.shown);
  const bool isHighest = leading_.shown >= highest;
  const auto part = [&](double shown) {
    return shown >= highest ? 1 : static_cast<float>(shown - std::floor(shown));
  };
  levelLabel_->setText(isHighest ? VykLocalization::getString("LABEL_MAX_LEVEL")
                                 : std::to_string(truncateTo<std::int32_t>(level)));
  leadingFill_->setValue(part(leading_.shown));
  // On a level that it has not reached, the monster has nothing yet.
  progressBar_->setValue(level == std::floor(progress_.shown) ? part(progress_.shown) : 0);
}

void MonsterLevelBar::fadeTo(float alpha) {
  fade_.kill();
  const auto leave = [this] { object().destroy(); };
  fade_ = engine().tweens().to(alphaOf(object().require<Widget>()), alpha,
                               {.duration = 0.3,
                                .curve = Ease::sineInOut,
                                .onCompleted = alpha == 0 ? std::function<void()>(leave) : nullptr});
}

}  // namespace quav
