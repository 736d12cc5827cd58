#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "ui/core/menu_structure_script.h"

namespace quav {

class BreedingEntry;
class Label;
class Layout;
class Monster;
class Template;
class UIDropZone;
class UIFollowEntity;

// The player drags two monsters of different kinds onto the nest of a breeding ground, and they get an egg.
// The target is the view of the breeding ground.
class BreedingMenuScript final : public MenuStructureScript {
 public:
  static void describe(TypeBuilder<BreedingMenuScript>& type);
  void Init() override;

  void BreedMonsters();
  void ShowRetryBreedingConfirmation();  // for the pair that was last bred here

  static bool canBreed(const Monster& monster);  // at this moment
  std::vector<BreedingEntry*> chosen() const;    // who lies in the nest
  SceneObject* freePlace() const;                // none when there are two

  Ref<Layout> grid;  // of entries
  Ref<UIFollowEntity> breedingButton;

 protected:
  void Pop() override;

 private:
  void Populate();
  void monsterList_ElementDropped(BreedingEntry& entry);
  void tapped(BreedingEntry& entry);
  void place(BreedingEntry& entry, bool isOver);
  bool isKindChosen(const BreedingEntry& entry) const;  // by another of its kind
  bool putIntoNest(BreedingEntry& entry);
  void setOthersActive(const BreedingEntry& entry, bool active);  // of the same kind
  void showLevelNotice();
  std::int32_t groundId() const;
  void breed(std::int32_t first, std::int32_t second);

  std::shared_ptr<Template> breedingEntryTemplate_;
  float nestScale_ = 0.4f;           // of a picture that lies there
  Ref<SceneObject> reparentTarget_;  // of what is being dragged
  Ref<UIDropZone> dropZone_;
  Ref<UIFollowEntity> levelTwoNotification_;
  Ref<Label> levelNotificationLabel_, hint_;
};

}  // namespace quav
