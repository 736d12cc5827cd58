#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class EntityStatic;
class Layout;
class ScrollView;
class SpriteWidget;
class Template;

// What a new level brings: monsters first, those of few genes before others, then things to build.
std::vector<const EntityStatic*> unlocksOf(std::int32_t level);

// Celebrates a new level, and shows what it unlocks. The game goes on with it once this has closed: fog
// lifts, and land comes out of the sea.
class LevelUpMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<LevelUpMenuScript>& type);
  // As soon as no other menu is open; false when none can be shown at all.
  static bool celebrate(std::int32_t level);

  using MenuScript::Init;
  void Init(std::int32_t level);
  void Show() override;
  void TransitionComplete() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void showUnlocks();
  Routine<> slideIn();
  void showArrows();

  std::int32_t level_ = 0;

  std::shared_ptr<Template> levelUpItemTemplate_;
  Ref<Label> levelLabel_;
  Ref<ScrollView> scrollView_;
  Ref<Layout> unlockGrid_;
  Ref<SpriteWidget> leftScrollArrow_, rightScrollArrow_;
  Ref<SceneObject> unlockNotice_, scrollBar_;
};

}  // namespace quav
