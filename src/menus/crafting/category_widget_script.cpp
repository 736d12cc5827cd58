#include "menus/crafting/category_widget_script.h"

#include "base/enum_names.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "localization/vyk_localization.h"

namespace quav {
namespace {

std::string textOf(EntityType type) { return Localize_Get(std::string("ENTITY_TYPE_") + nameOf(type)); }

}  // namespace

void CategoryEntryScript::describe(TypeBuilder<CategoryEntryScript>& type) {
  type.base<Component>();
  type.needs<&CategoryEntryScript::label_>();
  type.operation("Clicked", &CategoryEntryScript::Clicked);
}

void CategoryEntryScript::Init(EntityType type) {
  entityType_ = type;
  label_->setText(textOf(type));
}

void CategoryWidgetScript::describe(TypeBuilder<CategoryWidgetScript>& type) {
  type.base<Component>();
  type.needs<&CategoryWidgetScript::entry_, &CategoryWidgetScript::title_, &CategoryWidgetScript::list_,
             &CategoryWidgetScript::toggle_>();
  type.operation("ToggleCategoryList", &CategoryWidgetScript::ToggleCategoryList);
}

void CategoryWidgetScript::Init(const std::vector<EntityType>& categories) {
  if (!categories.empty()) title_->setText(textOf(categories.front()));
  list_->clear();
  const bool isChoice = categories.size() > 1;
  for (const EntityType type : isChoice ? categories : std::vector<EntityType>()) {
    auto& entry = entry_->copy(scene(), &list_->object()).require<CategoryEntryScript>();
    entry.Init(type);
    entry.CategorySelected.subscribe(this, &CategoryWidgetScript::categorySelected);
  }
  list_->reposition();
  toggle_->setActive(isChoice);
  SetCategoryListActive(false);
}

void CategoryWidgetScript::SetCategoryListActive(bool active) { list_->object().setActive(active); }
void CategoryWidgetScript::ToggleCategoryList() { SetCategoryListActive(!list_->object().activeSelf()); }

void CategoryWidgetScript::categorySelected(EntityType type) {
  SetCategoryListActive(false);
  if (!CategoryChanged.hasListeners()) return;
  title_->setText(textOf(type));
  CategoryChanged(type);
}

}  // namespace quav
