#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "ui/core/menu_structure_script.h"

namespace quav {

class DraggableUIElement;
class InventoryEntity;
class Layout;
class Label;
class Template;
class UIDropZone;
class UIEntityEntry;

// A menu with a list of pictures that the player drags onto the structure, where they lie in its slots. In a
// single slot a new one takes the place of the old one; where there are several, they fill up.
class DropMenuScript : public MenuStructureScript {
 public:
  static void describe(TypeBuilder<DropMenuScript>& type);
  void Init() override;

 protected:
  virtual void Populate() = 0;
  virtual void choiceChanged() = 0;

  SceneObject& addEntry(Layout& list);
  UIEntityEntry& addItem(Layout& list, const InventoryEntity& item, const std::string& name, std::int32_t id);
  // What the entry stands for is told by `chosen` while its picture lies in a slot.
  void letDrag(SceneObject& entry, DraggableUIElement& picture, std::int32_t id);
  std::vector<std::int32_t> chosen() const;
  bool isFull() const { return chosen().size() == dropPoints.size(); }
  std::int32_t structureId() const;  // that of the target

  Ref<Layout> grid_;

 private:
  struct Choice {
    Ref<SceneObject> entry;
    Ref<DraggableUIElement> picture;
    std::int32_t id;
  };

  void grabbed(DraggableUIElement& picture);
  void dropped(const Choice& choice);
  void tapped(const Choice& choice);
  void place(const Choice& choice, bool isOver);
  void takeOut(const DraggableUIElement& picture);
  SceneObject* makeRoom();

  std::shared_ptr<Template> entryTemplate_;
  Ref<Label> hint_;                  // what there is to do
  std::string nothingHint_;          // the key of what it says when the list is empty
  Ref<SceneObject> reparentTarget_;  // of what is being dragged
  Ref<UIDropZone> dropZone_;
  std::vector<Choice> choices_;  // in the slots
};

}  // namespace quav
