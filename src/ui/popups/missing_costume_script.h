#pragma once

#include <memory>
#include <string>

#include "ui/popups/listed_items.h"
#include "ui/popups/notification_script.h"

namespace quav {

class RecipeStatic;

// Says which costume is missing.
class MissingCostumeScript final : public NotificationScript {
 public:
  static void describe(TypeBuilder<MissingCostumeScript>& type);

  using NotificationScript::Init;
  void Init(const std::string& text, const RecipeStatic& recipe);
  void Init(const std::string& text, ListedItems items);

  ListedItems items;

 private:
  Ref<Layout> grid_;
  std::shared_ptr<Template> recipeEntryTemplate_;
};

}  // namespace quav
