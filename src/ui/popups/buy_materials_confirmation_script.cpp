#include "ui/popups/buy_materials_confirmation_script.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/server_command.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "ui/core/menu_surroundings.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void BuyMaterialsConfirmationScript::describe(TypeBuilder<BuyMaterialsConfirmationScript>& type) {
  type.base<ConfirmationScript>();
  type.needs<&BuyMaterialsConfirmationScript::grid_, &BuyMaterialsConfirmationScript::recipeEntryTemplate_,
             &BuyMaterialsConfirmationScript::yesText_, &BuyMaterialsConfirmationScript::priceIcon_>();
  type.fields<&BuyMaterialsConfirmationScript::buyText_, &BuyMaterialsConfirmationScript::freeCurrencyWidget_,
              &BuyMaterialsConfirmationScript::freeCurrencySprite_,
              &BuyMaterialsConfirmationScript::freeCurrencyLabel_>();
  type.operation("ShowFreeCurrency", &BuyMaterialsConfirmationScript::ShowFreeCurrency);
}

void BuyMaterialsConfirmationScript::Init(const std::string& text, ServerCommand& command) {
  Init(text, listed(command.cost(*GameServerState::Instance().activePlayer)));
}

void BuyMaterialsConfirmationScript::Init(const std::string& text, const RecipeStatic& recipe) {
  Init(text, listed(recipe.requirements));
}

void BuyMaterialsConfirmationScript::Init(const std::string& text, const Quest& order) {
  ListedItems wanted;
  const QuestStatic* definition = order.getStaticQuest();
  for (const QuestGoal& goal : definition ? definition->goals.goals : std::vector<QuestGoal>()) {
    const EntityStatic* item = goal.countable();
    if (goal.eventName == QuestEventName::MONSTER_FEED_ORDER && item)
      wanted.push_back({item, goal.count.count});
  }
  Init(text, std::move(wanted));
}

void BuyMaterialsConfirmationScript::Init(const std::string& text, ListedItems listedItems) {
  items = std::move(listedItems);
  const auto [question, price] = splitAtItems(Localize_Get(text));
  ConfirmationScript::Init(question);
  if (buyText_) {
    buyText_->setText(price);
    buyText_->object().setActive(!price.empty());
  }
  fillWithItems(*grid_, *recipeEntryTemplate_, items);
  showFreeCurrencyLink();
}

void BuyMaterialsConfirmationScript::showPrice(std::int32_t diamonds) {
  yesText_->setText(std::to_string(diamonds));
  priceIcon_->setActive(true);
}

// Only the last item counts.
void BuyMaterialsConfirmationScript::showFreeCurrencyLink() {
  if (!freeCurrencyWidget_) return;
  const EntityStatic* last = items.empty() ? nullptr : items.back().entity;
  const bool isCoins = last && last->databaseId == CoinsID(),
             isDiamonds = last && last->databaseId == DiamondsID();
  freeCurrencyOfferwall_ = isCoins ? "offerwall_coins" : isDiamonds ? "offerwall_diamonds" : "";
  const bool isOffered =
      !freeCurrencyOfferwall_.empty() && MenuSurroundings::current().hasAd(freeCurrencyOfferwall_);
  freeCurrencyWidget_->setActive(isOffered);
  if (!isOffered) return;
  freeCurrencyLabel_->setText(
      Localize_Get(isDiamonds ? "LABEL_EARN_FREE_DIAMONDS" : "LABEL_EARN_FREE_COINS"));
  showPicture(*freeCurrencySprite_, last->IconRef);
}

void BuyMaterialsConfirmationScript::ShowFreeCurrency() {
  MenuSurroundings::current().showAd(freeCurrencyOfferwall_);
}

}  // namespace quav
