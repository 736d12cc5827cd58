#include "menus/goals/level_up_menu_script.h"

#include <algorithm>
#include <ranges>

#include "base/culture.h"
#include "base/merge_sort.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/singletons/resource_cleanup.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/seasonal_cheer_static.h"
#include "model/catalogue/game_static_state.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_static_representation.h"

namespace quav {
namespace {

// All others come before these.
constexpr EntityType kindsInOrder[] = {EntityType::MONSTER, EntityType::STRUCTURE,  EntityType::CASTLE,
                                       EntityType::NURSERY, EntityType::DECORATION, EntityType::GENERIC,
                                       EntityType::OBSTACLE};

bool isShown(const EntityStatic& entry) {
  const auto* monster = dynamic_cast<const MonsterStatic*>(&entry);
  const bool isVariant = monster && monster->chromaticColor != ChromaticColor::Original;
  const EntityType type = entry.getType();
  return type != EntityType::RECIPE && type != EntityType::LOOT_TABLE && !entry.isLocked &&
         !entry.IconRef.isNull() && !isVariant && !dynamic_cast<const SeasonalCheerStatic*>(&entry);
}

int compareUnlocks(const EntityStatic* a, const EntityStatic* b) {
  const auto rank = [](const EntityStatic& entry) {
    const auto kind = std::ranges::find(kindsInOrder, entry.getType());
    return kind == std::end(kindsInOrder) ? 0 : static_cast<int>(kind - kindsInOrder) + 1;
  };
  if (a->getType() != b->getType()) return rank(*a) - rank(*b);
  const auto* monster = dynamic_cast<const MonsterStatic*>(a);
  const auto* other = dynamic_cast<const MonsterStatic*>(b);
  if (monster && other)
    return static_cast<int>(monster->genes.size()) - static_cast<int>(other->genes.size());
  return Culture::current().compare(a->entityName, b->entityName);
}

std::string shortNameOf(const EntityStatic& entry) {
  constexpr std::size_t MAX_STRING_LENGTH = 25, kept = 22;
  const std::u16string name = toUtf16(nameOf(entry));
  return fromUtf16(name.size() <= MAX_STRING_LENGTH ? name : name.substr(0, kept) + u"...");
}

}  // namespace

std::vector<const EntityStatic*> unlocksOf(std::int32_t level) {
  std::vector<const EntityStatic*> unlocks;
  for (const auto& [id, entry] : GameServerState::Instance().getStaticData()->itemList()) {
    if (entry->level == level && isShown(*entry)) unlocks.push_back(entry.get());
  }
  mergeSort(unlocks, compareUnlocks);
  return unlocks;
}

void LevelUpMenuScript::describe(TypeBuilder<LevelUpMenuScript>& type) {
  using Menu = LevelUpMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::levelLabel_, &Menu::scrollView_, &Menu::unlockGrid_, &Menu::leftScrollArrow_,
             &Menu::rightScrollArrow_, &Menu::unlockNotice_, &Menu::scrollBar_,
             &Menu::levelUpItemTemplate_>();
}

bool LevelUpMenuScript::celebrate(std::int32_t level) {
  const auto manager = UIManager::Instance();
  SceneObject* menu = manager ? manager->QueueMenu("menu_levelup") : nullptr;
  if (menu) menu->require<LevelUpMenuScript>().Init(level);
  return menu != nullptr;
}

void LevelUpMenuScript::Init(std::int32_t level) {
  level_ = level;
  levelLabel_->setText(std::to_string(level));
  showUnlocks();
}

void LevelUpMenuScript::showUnlocks() {
  const auto unlocks = unlocksOf(level_);
  for (std::size_t i = 0; i < unlocks.size(); ++i) {
    SceneObject& entry = levelUpItemTemplate_->copy(scene(), &unlockGrid_->object());
    entry.setName(unlocks[i]->entityName);
    entry.getOrAdd<EntityStaticRepresentation>().entityStatic = unlocks[i];
    showPicture(entry.find("Animation object/Item sprite")->require<SpriteWidget>(), *unlocks[i]);
    entry.find("Animation object/Name")->require<Label>().setText(shortNameOf(*unlocks[i]));
  }
  unlockGrid_->reposition();
  unlockNotice_->setActive(!unlocks.empty());
  const bool isLong = unlocks.size() > 3;
  for (const Ref<SpriteWidget>& arrow : {leftScrollArrow_, rightScrollArrow_})
    arrow->object().setActive(isLong);
  if (isLong) scrollView_->contentPivot.x = 0;
  scrollView_->resetPosition();
  scrollView_->moved.subscribe(this, &LevelUpMenuScript::showArrows);
  showArrows();
}

// Only now, as nothing in it moves while it waits for another menu to close.
void LevelUpMenuScript::OnStarted() {
  MenuScript::OnStarted();
  startRoutine(slideIn());
}

// Those in sight come from the right, one after another, once the row has its place and the menu is there.
Routine<> LevelUpMenuScript::slideIn() {
  constexpr std::size_t inSight = 4;
  co_await nextFrame();
  TweenHandle last;
  double delay = 0.25;
  for (const SceneObject* entry : unlockGrid_->object().children() | std::views::take(inSight)) {
    SceneObject& body = *entry->find("Animation object");
    body.transform().setPosition({1000, 0, 0});
    last = engine().tweens().to(positionOf(body), Vec3(0),
                                {.duration = 0.35, .curve = Ease::quadOut, .delay = delay});
    delay += 0.15;
  }
  co_await last;
  scrollView_->restrictWithinBounds(false);  // whoever scrolled in the meantime may have come too far
  scrollBar_->setActive(scrollView_->needsScrolling());
}

void LevelUpMenuScript::Show() { HudPort::current().Disable(); }

void LevelUpMenuScript::TransitionComplete() {
  playerOptions().SetUncelebrated(level_, false);
  const auto manager = UIManager::Instance();
  if (manager && manager->hud) manager->hud->PlayerLevelUp(level_);
  HudPort::current().Enable();
  MenuScript::TransitionComplete();
}

void LevelUpMenuScript::OnDestroyed() { ResourceCleanup::afterPictures(); }

void LevelUpMenuScript::showArrows() {
  constexpr float nothingThere = 0.25f;
  const float scrolled = scrollView_->scrolled().x;
  leftScrollArrow_->setAlpha(scrolled > 0.01f ? 1 : nothingThere);
  rightScrollArrow_->setAlpha(scrolled < 0.99f ? 1 : nothingThere);
}

}  // namespace quav
