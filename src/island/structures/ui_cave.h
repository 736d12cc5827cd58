#pragma once

#include "island/entities/ui_placeholder.h"
#include "island/structures/ui_mission_structure.h"

namespace quav {

class Monster;
class MonsterDisplayWidget;
class UICavePlaceholder;

// The view of the cave. While a monster explores it, a heap of earth stands in the monster's place.
class UICave final : public UIMissionStructure {
 public:
  static void describe(TypeBuilder<UICave>& type);

  std::shared_ptr<const Monster> explorer() const;  // none when nobody is away

  void InitOnGrid(GridObject& place) override;
  void DisplayMenu() override;  // or who is away
  void Deselect() override;
  // Over this view, or over the one that stands in for the monster.
  MonsterDisplayWidget* showExplorer(const UIGameEntity& view) const;

 protected:
  void UpdateCraftingProgress() override;

 private:
  void updatePlaceholder();
  void hideExplorer();

  Ref<UICavePlaceholder> placeholder_;
  Ref<MonsterDisplayWidget> caveMonsterDisplay_;
  std::shared_ptr<Template> caveMonsterDisplayTemplate_;
};

// Stands where a monster was that explores the cave, and tells how long it will be away.
class UICavePlaceholder final : public UIPlaceholder {
 public:
  static void describe(TypeBuilder<UICavePlaceholder>& type) { type.base<UIPlaceholder>(); }

  using UIPlaceholder::Init;
  void Init(UIGameEntity& replaced, UICave& cave);
  void Tick() override;
  void Select() override;
  void Deselect() override;
  void ConfirmSpeedUp() override;  // of the mission

 private:
  Ref<UICave> sourceCave_;
  Ref<MonsterDisplayWidget> caveMonsterDisplay_;
};

}  // namespace quav
