#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

class MonsterDisplayWidget;
class MonsterStatic;
class TutorialSet;

// The rift, which changes the colour of monsters. It can only be seen while it is open or about to open, or
// while somebody is in it.
class UIChromaticRift final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIChromaticRift>& type);

  bool IsVisible() const;
  bool CanSelect() const override { return IsVisible() && UIStructure::CanSelect(); }
  void InitOnGrid(GridObject& place) override;
  void Deselect() override;
  void DisplayMenu() override;
  // Shows how the monster changes, and lets the player place it.
  void CollectRewards() override;

 protected:
  std::string_view restingAnimation() const override;
  void DisplayUnlockTooltip() override;  // in a notice, as it is not there for long
  void UpdateCraftingProgress() override;
  void UpdateResultSlotContent() override {}  // who comes back is a surprise

 private:
  bool hasReasonToBeSeen() const;
  void SetVisible(bool visible);
  void showExplorer();
  void hideExplorer();
  void teach();
  Routine<> collect();
  Routine<> reveal(const MonsterStatic& before, const MonsterStatic& after);
  static Routine<> showRewards(InventoryEntityList rewards, Ref<SceneObject> from,
                               std::shared_ptr<TutorialSet> tutorial);

  std::shared_ptr<Template> riftMonsterDisplayTemplate_;
  TemplateRef monsterTransformAnimationTemplate_;
  std::shared_ptr<TutorialSet> riftTutorial_, fragmentTutorial_;
  Ref<MonsterDisplayWidget> riftMonsterDisplay_;
  bool isTaught_ = false;  // as far as the player wanted
  RoutineHandle collecting_;
};

}  // namespace quav
