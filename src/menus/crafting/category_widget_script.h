#pragma once

#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/scene/scene_object.h"
#include "model/catalogue/entities/entity_type.h"

namespace quav {

class Label;
class Layout;
class Template;

// A type of things to choose in the list below.
class CategoryEntryScript final : public Component {
 public:
  static void describe(TypeBuilder<CategoryEntryScript>& type);

  void Init(EntityType type);
  void Clicked() { CategorySelected(entityType_); }
  Event<EntityType> CategorySelected;

 private:
  Ref<Label> label_;
  EntityType entityType_ = EntityType::INVALID;
};

// Says which type of things a menu shows. Where there are several, a button opens a list of them.
class CategoryWidgetScript final : public Component {
 public:
  static void describe(TypeBuilder<CategoryWidgetScript>& type);

  void Init(const std::vector<EntityType>& categories);  // the first one is shown
  void SetCategoryListActive(bool active);
  void ToggleCategoryList();
  Event<EntityType> CategoryChanged;

 private:
  void categorySelected(EntityType type);

  std::shared_ptr<Template> entry_;
  Ref<Label> title_;
  Ref<Layout> list_;
  Ref<SceneObject> toggle_;
};

}  // namespace quav
