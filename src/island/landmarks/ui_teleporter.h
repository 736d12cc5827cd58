#pragma once

#include <memory>

#include "foundation/content/object_ref.h"
#include "island/structures/ui_structure.h"

namespace quav {

class MonsterDisplayWidget;

// Sends monsters to other islands, one at a time. Who is on the way is seen over it when it is tapped, and
// goes on with the player once the time has come.
class UITeleporter final : public UIStructure {
 public:
  static void describe(TypeBuilder<UITeleporter>& type);

  bool IsBusy() const;  // with somebody who is on the way, or has arrived
  void Select() override;
  void Deselect() override;
  void DisplayMenu() override;
  void CollectRewards() override;
  void OnDestroyed() override;

 protected:
  void UpdateCraftingProgress() override;

 private:
  bool isDone() const;
  void hideTraveller();
  Routine<> sendOff();

  std::shared_ptr<Template> teleportMonsterDisplayTemplate_;
  TemplateRef teleportTransitionTemplateRef_;
  Ref<MonsterDisplayWidget> teleporterMonsterDisplay_;
  RoutineHandle leaving_;
};

}  // namespace quav
