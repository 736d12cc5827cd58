#pragma once

#include <map>
#include <vector>

#include "island/structures/ui_structure.h"

namespace quav {

class EntitySelectionIcon;
class UIMonster;

// The view of a hotel, in which monsters sleep who have no bed on the island. While it stores, taps choose
// who else goes there: each monster that could has a mark, and confirming sends those that are chosen.
class UIHotel final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIHotel>& type);

  // --- storing
  void BeginStoring();
  void ConfirmStoring();
  void CancelStoring();
  bool IsInStorageMode() const { return isStoring_; }
  const std::vector<Ref<UIMonster>>& SelectedEntities() const { return selectedEntities_; }
  Event<> OnEntitySelectionUpdated;

  // Once the player has placed a monster from here, or not, they come back to the menu.
  void ReturnAfterPlacement();

  std::string GetUpgradeStat() const override;  // its beds
  std::shared_ptr<ContextStatic> SelectedContext() const override;
  void Deselect() override;
  void OnDestroyed() override;

 protected:
  bool keepsProgressBar() const override { return true; }

 private:
  void leaveStoring();
  void markMonsters();
  void tapped(SceneObject* picked);

  bool isStoring_ = false;
  std::vector<Ref<UIMonster>> selectedEntities_;  // in the order in which they were chosen
  std::map<Ref<UIMonster>, Ref<EntitySelectionIcon>> marks_;

  // --- from the template
  std::shared_ptr<ContextStatic> storingContext_;
  std::shared_ptr<Template> selectionIconTemplate_;
};

}  // namespace quav
