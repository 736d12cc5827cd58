#pragma once

#include <memory>
#include <string>

#include "ui/popups/confirmation_script.h"
#include "ui/popups/listed_items.h"

namespace quav {

class Layout;
class Quest;
class RecipeStatic;
class ServerCommand;
class SpriteWidget;

// Offers to buy what is missing, and shows the way to free currency where there is one.
class BuyMaterialsConfirmationScript final : public ConfirmationScript {
 public:
  static void describe(TypeBuilder<BuyMaterialsConfirmationScript>& type);

  using ConfirmationScript::Init;
  // The text is a key or stands for itself. "{ITEMS}" in it is where the list goes.
  void Init(const std::string& text, ServerCommand& command);      // what it costs
  void Init(const std::string& text, const RecipeStatic& recipe);  // what it takes
  void Init(const std::string& text, const Quest& order);          // what is to be fed
  void Init(const std::string& text, ListedItems items);

  void showPrice(std::int32_t diamonds);  // on the button that says yes
  void ShowFreeCurrency();

  ListedItems items;

 private:
  void showFreeCurrencyLink();

  Ref<Label> buyText_, yesText_;
  Ref<SceneObject> priceIcon_;
  Ref<Layout> grid_;
  std::shared_ptr<Template> recipeEntryTemplate_;
  Ref<SceneObject> freeCurrencyWidget_;
  Ref<SpriteWidget> freeCurrencySprite_;
  Ref<Label> freeCurrencyLabel_;
  std::string freeCurrencyOfferwall_;  // the placement behind the link
};

}  // namespace quav
