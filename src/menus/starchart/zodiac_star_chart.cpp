#include "menus/starchart/zodiac_star_chart.h"

#include <cmath>

#include "base/log.h"
#include "commands/star_chart/star_chart.h"
#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/tween/tweens.h"
#include "engine/ui/sprite_widget.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/entities.h"
#include "model/rules/placement.h"
#include "ui/actions/player_action.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

// --- ZodiacStarChartNode

void ZodiacStarChartNode::describe(TypeBuilder<ZodiacStarChartNode>& type) {
  type.base<Component>();
  type.needs<&ZodiacStarChartNode::prizeSprite_, &ZodiacStarChartNode::prizeFrame_>();
}

void ZodiacStarChartNode::ShowPrize(const EntityStatic* prize) {
  prizeFrame_->setActive(prize);
  if (prize) showPicture(*prizeSprite_, *prize);
}

void ZodiacStarChartNode::TransitionIn() { object().require<Animator>().setTrigger("TransitionIn"); }
void ZodiacStarChartNode::LandingOn() { object().require<Animator>().setTrigger("LandingOn"); }

// --- ZodiacStarChartPath

void ZodiacStarChartPath::describe(TypeBuilder<ZodiacStarChartPath>& type) {
  type.base<Component>();
  type.needs<&ZodiacStarChartPath::untraversedPath_, &ZodiacStarChartPath::traversedPath_>();
}

void ZodiacStarChartPath::Init(const SceneObject& from, const SceneObject& to) {
  Transform& transform = object().transform();
  const Vec3 way = to.transform().position() - from.transform().position();
  transform.setPosition(from.transform().position());
  transform.setUp(way);
  for (const auto& line : {untraversedPath_, traversedPath_}) {
    line->setHeight(static_cast<int>(std::lround(glm::length(way))));
  }
}

void ZodiacStarChartPath::SetCompletionPercentage(float part) { traversedPath_->setFillAmount(part); }

// --- ZodiacStarChartConnectorTraversed

void ZodiacStarChartConnectorTraversed::describe(TypeBuilder<ZodiacStarChartConnectorTraversed>& type) {
  using Connector = ZodiacStarChartConnectorTraversed;
  type.base<Component>();
  type.fields<&Connector::from_, &Connector::to_, &Connector::follows_>();
}

void ZodiacStarChartConnectorTraversed::Init(SceneObject& from, SceneObject& to, SceneObject& follows) {
  from_ = from, to_ = to, follows_ = follows;
  object().setParent(&from);
  UpdateTransform();
  object().transform().setRotation({1, 0, 0, 0});
  object().transform().setUp(to.transform().worldPosition() - from.transform().worldPosition());
}

void ZodiacStarChartConnectorTraversed::UpdateTransform() {
  constexpr Vec3 behind{0, 0, -0.1f};
  Transform& transform = object().transform();
  const Vec3 begin = from_->transform().worldPosition(), end = follows_->transform().worldPosition();
  transform.setWorldPosition((begin + end) / 2.0f + behind);
  Vec3 scale = transform.scale();
  scale.y = glm::distance(begin, end);
  transform.setScale(scale);
}

void ZodiacStarChartConnectorTraversed::OnStarted() {
  if (from_ && to_ && follows_) Init(*from_, *to_, *follows_);
}

void ZodiacStarChartConnectorTraversed::OnFrame() {
  if (from_ && follows_) UpdateTransform();
}

// --- ZodiacStarChart

void ZodiacStarChart::describe(TypeBuilder<ZodiacStarChart>& type) {
  type.base<Component>();
  type.fields<&ZodiacStarChart::traversalPath_, &ZodiacStarChart::nodes_, &ZodiacStarChart::nodeIntroSfx_,
              &ZodiacStarChart::eggMoveSfx_>();
  type.needs<&ZodiacStarChart::lines_, &ZodiacStarChart::egg_, &ZodiacStarChart::eggSprite_,
             &ZodiacStarChart::nodeTemplate_, &ZodiacStarChart::pathTemplate_>();
  type.operation("AddNode", &ZodiacStarChart::AddNode);
}

void ZodiacStarChart::OnCreated() {
  if (nodes_.empty()) nodes_ = traversalPath_;
}

void ZodiacStarChart::Init(std::shared_ptr<SpinnerBoardProgress> progress) {
  progress_ = std::move(progress);
  const SpinnerBoardStatic& board = *progress_->getStaticData();
  const int last = static_cast<int>(traversalPath_.size()) - 1;
  curStep_ = std::clamp(progress_->position, 0, last);
  for (int slot = 0; slot <= last; ++slot) {
    const InventoryEntityPtr prize = slot > progress_->lastCollected ? board.locationPrize(slot) : nullptr;
    traversalPath_[slot]->ShowPrize(prize ? prize->entity : nullptr);
    if (slot == last) break;
    auto& path = pathTemplate_->copy(scene(), lines_.get()).require<ZodiacStarChartPath>();
    path.Init(traversalPath_[slot]->object(), traversalPath_[slot + 1]->object());
    path.SetCompletionPercentage(slot < curStep_ ? 1 : 0);
    paths_.emplace_back(path);
  }
  const InventoryEntityPtr finalPrize = board.locationPrize(board.boardLength - 1);
  const auto* monster = dynamic_cast<const MonsterStatic*>(finalPrize ? finalPrize->entity : nullptr);
  if (monster) showPicture(*eggSprite_, *monster);
  egg_->object().transform().setPosition(placeOf(curStep_));
  if (!IsComplete()) startRoutine(play());
}

bool ZodiacStarChart::ReachedEnd() const {
  return progress_ && curStep_ >= progress_->getStaticData()->boardLength - 1;
}

bool ZodiacStarChart::IsComplete() const {
  return ReachedEnd() &&
         (progress_->lastCollected >= curStep_ || !progress_->getStaticData()->locationPrize(curStep_));
}

Vec3 ZodiacStarChart::ToEggPosition(Vec3 point) { return {point.x, point.y, -0.5f}; }
Vec3 ZodiacStarChart::placeOf(int step) const {
  return ToEggPosition(traversalPath_[step]->object().transform().position());
}

void ZodiacStarChart::TraversalStepForward(int numSteps) { stepsToCome_ += std::max(numSteps, 0); }
int ZodiacStarChart::stepsBehind() const {
  return std::max(progress_->position - curStep_ - stepsToCome_, 0);
}
void ZodiacStarChart::FinishTraversal() { stepsToCome_ = static_cast<int>(traversalPath_.size()) - curStep_; }

void ZodiacStarChart::ResetTraversal() {
  stepsToCome_ = curStep_ = 0;
  move_.kill();
  for (const auto& path : paths_) {
    engine().tweens().killAll(*path);
    path->SetCompletionPercentage(0);
  }
  egg_->object().transform().setPosition(placeOf(0));
}

void ZodiacStarChart::AddNode() {
  Log::info("STAR CHART: Creating node.");
  nodes_.emplace_back(nodeTemplate_->copy(scene(), &object()).require<ZodiacStarChartNode>());
}

Routine<> ZodiacStarChart::play() {
  co_await appear();
  isSettled_ = true;
  collect();  // what the player has passed without seeing it
  for (;;) {
    co_await until([this] { return stepsToCome_ > 0; });
    --stepsToCome_;
    if (curStep_ >= static_cast<int>(paths_.size())) continue;
    isSettled_ = false;
    co_await step();
    isSettled_ = true;
    collect();
  }
}

Routine<> ZodiacStarChart::appear() {
  Tweens& tweens = engine().tweens();
  egg_->setAlpha(0);
  for (const auto& path : paths_) path->object().require<Widget>().setAlpha(0);
  co_await nextFrame();
  const double count = static_cast<double>(nodes_.size());
  for (std::size_t i = 0; i < nodes_.size(); ++i) {
    co_await seconds(0.08 * (1 - std::pow(static_cast<double>(i) / count, 5)));
    nodes_[i]->TransitionIn();
    if (nodeIntroSfx_.empty()) continue;
    AudioManager::PlaySound(nodeIntroSfx_[i % nodeIntroSfx_.size()], AudioManager::SoundContext::ANY);
  }
  for (std::size_t i = 0; i < paths_.size(); ++i) {
    const double delay = static_cast<double>(i) / static_cast<double>(paths_.size());
    tweens.to(alphaOf(paths_[i]->object().require<Widget>()), 1,
              {.duration = 3, .curve = Ease::quadInOut, .delay = delay});
  }
  tweens.to(alphaOf(*egg_), 1, {.duration = 0.5});
  const Vec3 size = egg_->object().transform().scale();
  egg_->object().transform().setScale(size * 0.75f);
  co_await tweens.to(scaleOf(egg_->object()), size, {.duration = 0.5, .curve = Ease::bounceOut});
  co_await seconds(1);
}

Routine<> ZodiacStarChart::step() {
  ZodiacStarChartPath& path = *paths_[curStep_];
  ZodiacStarChartNode& next = *traversalPath_[++curStep_];
  next.LandingOn();
  egg_->object().require<Animator>().setTrigger("Move");
  AudioManager::PlaySound(eggMoveSfx_, AudioManager::SoundContext::ANY);
  const TweenOptions way{.duration = 1, .curve = Ease::quadInOut};
  engine().tweens().between(
      path, 0.0f, 1.0f, [&path](float part) { path.SetCompletionPercentage(part); }, way);
  move_ = engine().tweens().to(positionOf(egg_->object()), placeOf(curStep_), way);
  co_await move_;
}

// In order, and none is passed over: a later prize ends the claim to those before it. What is refused, such
// as by a full vault, waits, and the player is told when the figure rests.
void ZodiacStarChart::collect() {
  const SpinnerBoardStatic& board = *progress_->getStaticData();
  const std::int32_t reached = std::min(curStep_, progress_->position);
  for (std::int32_t slot = progress_->lastCollected + 1; slot <= reached; ++slot) {
    const InventoryEntityPtr prize = board.locationPrize(slot);
    if (!prize || !prize->entity) continue;
    if (isPlaceable(prize->entity)) return StarChartRewardCollect(slot);
    SceneObject& star = traversalPath_[slot]->object();
    const bool isResting = stepsToCome_ == 0;
    if (!act<GameBonusCollect>({.source = &star, .showsError = isResting, .showsQuantities = false},
                               progress_->currentBoardId, slot, 0, 0, -1, -1, false)) {
      return;
    }
    traversalPath_[slot]->ShowPrize(nullptr);
    if (slot + 1 == board.boardLength) return StarChartComplete();
  }
}

}  // namespace quav
