#include "menus/context/button_attachments.h"

#include <algorithm>

#include "base/containers.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "commands/entities/selling.h"
#include "commands/friends/leaderboards.h"
#include "engine/engine.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "engine/ui/slider.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "menus/context/context_bar_script.h"
#include "menus/context/contextbar_functions.h"
#include "menus/social/friends_menu_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/placement.h"
#include "model/rules/profile.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {
namespace {

const Monster* monsterOf(const UIGameEntity* view) {
  return view ? dynamic_cast<const Monster*>(view->InstanceItem().get()) : nullptr;
}

}  // namespace

// --- prices

void PriceAttachment::describe(TypeBuilder<PriceAttachment>& type) {
  type.base<Component>();
  type.needs<&PriceAttachment::currencySprite_, &PriceAttachment::currencyLabel_>();
}

void PriceAttachment::show(const ContextBarButtonScript& button, const InventoryEntityPtr& price) {
  const EntityStatic* currency = price ? static_cast<const EntityStatic*>(price->entity) : nullptr;
  object().setActive(currency);
  if (!currency) return;
  placeInCorner(button);
  showPicture(*currencySprite_, currency->IconRef);
  currencyLabel_->setText(std::to_string(price->count));
  ApplyProperties(currency->fontProperties, *currencyLabel_);
}

void SellPriceAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  const UIGameEntity* view = SelectedEntity();
  if (!view || !view->InstanceItem() || GameStateManager::Instance().arrivals.TeleportingMonster()) {
    return contextBar.SetButtonVisible(button.object().name(), false);
  }
  GameServerState& game = GameServerState::Instance();
  const auto sale = game.command<GameEntitySell>(view->InstanceId());
  if (game.commandValidate(*sale) == ValidationCode::INCORRECT_OBJECT_TYPE)
    return contextBar.SetButtonVisible(button.object().name(), false);
  game.applyBestOffer(*sale);
  const InventoryEntityList rewards = sale->reward(*game.activePlayer);
  const auto money =
      std::ranges::find_if(rewards, [](const auto& item) { return isCoins(*item) || isDiamonds(*item); });
  if (money == rewards.end()) return show(button, nullptr);
  show(button, *money);
  currencyLabel_->setText(groupedNumber((*money)->count));
}

void RemovalPriceAttachment::Init(ContextBarScript&, ContextBarButtonScript& button) {
  const UIGameEntity* view = SelectedEntity();
  const auto* obstacle = view ? dynamic_cast<const StructureStatic*>(view->staticData) : nullptr;
  const RecipeStatic* removal =
      obstacle ? findRecipe(obstacle->recipeBook, tuning().structureDestroy.Id()) : nullptr;
  const InventoryEntityPtr cost =
      removal && !removal->requirements.empty() ? removal->requirements.front() : nullptr;
  show(button, cost);
  if (cost) currencyLabel_->setText(std::to_string(-cost->count));
}

// --- numbers

void CollectCoinAttachment::describe(TypeBuilder<CollectCoinAttachment>& type) {
  type.base<Component>();
  type.needs<&CollectCoinAttachment::currencyLabel_>();
}

void CollectCoinAttachment::Init(ContextBarScript&, ContextBarButtonScript& button) {
  const Monster* monster = monsterOf(SelectedEntity());
  if (!monster) return object().destroy();
  monsterId_ = monster->instanceId;
  button_ = button;
  placeInCorner(button);
  OnFrame();
}

void CollectCoinAttachment::OnFrame() {
  const GameServerState& game = GameServerState::Instance();
  std::int64_t coins = 0;
  for (const auto& item : collectableCoins(*game.activePlayer, monsterId_, game.getTime())) {
    coins += item->count;
  }
  if (button_->Enabled() != (coins > 0)) button_->SetEnabled(coins > 0);
  object().require<Widget>().setAlpha(coins > 0 ? 1 : 0);
  currencyLabel_->setText(std::to_string(coins));
}

void NewItemsAttachment::describe(TypeBuilder<NewItemsAttachment>& type) {
  type.base<Component>();
  type.needs<&NewItemsAttachment::countLabel_>();
}

void NewItemsAttachment::Init(ContextBarScript&, ContextBarButtonScript& button) {
  const Vec2 size(button.object().require<Widget>().size());
  object().transform().setPosition({-size.x / 4, size.y * 0.4f, 0});
  playerOptions().NewEntitesChanged.subscribe(this, &NewItemsAttachment::Refresh);
  GameStateManager::Instance().IslandLoadComplete.subscribe(this, &NewItemsAttachment::Refresh);
  Refresh();
}

void NewItemsAttachment::Refresh() {
  const auto& island = GameStateManager::Instance().GetCurrentIsland();
  const auto fits = [&](const EntityStatic* entry) {
    return entry && contains(island->IslandInfo->placableTypes, entry->getType()) &&
           IsEntityValidOnIsland(entry, island->getDatabaseID()) == ValidationCode::SUCCESS;
  };
  const auto count = island ? std::ranges::count_if(playerOptions().newEntities, fits) : 0;
  object().setActive(count > 0);
  countLabel_->setText(std::to_string(count));
}

// --- votes

void RateIslandAttachment::describe(TypeBuilder<RateIslandAttachment>& type) {
  type.base<ContextButtonAttachment>();
  type.needs<&RateIslandAttachment::ratedIcon_>();
  type.fields<&RateIslandAttachment::likeSprite_, &RateIslandAttachment::dislikeSprite_>();
  type.operation("Like", &RateIslandAttachment::Like);
  type.operation("Dislike", &RateIslandAttachment::Dislike);
}

void RateIslandAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  button_ = button;
  placeInCorner(button);
  GameStateManager::Instance().IslandLoadComplete.subscribe(this, &RateIslandAttachment::UpdateButtonState);
  contextBar.ContextButtonClicked.subscribe(this, [this, own = button.ButtonStatic()](const auto& pressed) {
    if (&pressed == own.get()) showRating(likeSprite_);
  });
  UpdateButtonState();
}

void RateIslandAttachment::UpdateButtonState() {
  GameServerState& game = GameServerState::Instance();
  const auto vote =
      game.command<GameIslandVote>(getPlayerUserID(), GameStateManager::Instance().GetCurrentIslandId());
  const bool canVote = game.commandValidate(*vote) == ValidationCode::SUCCESS;
  button_->SetEnabled(canVote);
  ratedIcon_->setAlpha(0);
  if (!canVote) showRating(likeSprite_);
}

void RateIslandAttachment::rate(const std::shared_ptr<Sprite>& rating) {
  runContextAction("LikeIsland");
  showRating(rating);
}

void RateIslandAttachment::showRating(const std::shared_ptr<Sprite>& rating) {
  ratedIcon_->setSprite(rating);
  SceneObject& icon = ratedIcon_->object();
  icon.transform().setPosition({0, 60, 0});
  ratedIcon_->setAlpha(0);
  Tweens& tweens = engine().tweens();
  tweens.to(positionOf(icon), Vec3(0), {.duration = 0.75, .curve = Ease::bounceOut, .delay = 0.25});
  tweens.to(alphaOf(*ratedIcon_), 1, {.duration = 0.5, .delay = 0.25});
}

// --- switches

void ToggleAttachment::describe(TypeBuilder<ToggleAttachment>& type) {
  type.base<Component>();
  type.fields<&ToggleAttachment::labelWhenOn_, &ToggleAttachment::iconWhenOn_>();
}

void ToggleAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  button_ = button;
  contextBar.ContextButtonClicked.subscribe(this, [this](const ContextButtonStatic&) { UpdateState(); });
  UpdateState();
}

void ToggleAttachment::UpdateState() {
  if (!button_) return;
  const ContextButtonStatic& button = *button_->ButtonStatic();
  isOn() ? button_->setLooks(labelWhenOn_, iconWhenOn_) : button_->setLooks(button.Label, button.Icon);
}

bool ToggleMuteAttachment::isOn() const { return SelectedEntity() && SelectedEntity()->isMuted(); }

bool ToggleFavoriteFriendAttachment::isOn() const {
  const auto* menu = UIManager::Instance()->FindActiveMenuOfType<FriendsMenuScript>();
  const auto selected = menu ? menu->SelectedFriend() : nullptr;
  return selected && selected->isFavorite;
}

// --- above the bar

void PopOutAttachment::describe(TypeBuilder<PopOutAttachment>& type) {
  type.base<ContextButtonAttachment>();
  type.fields<&PopOutAttachment::place_>();
}

// The bar would cut off what stands in it.
void PopOutAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  contextBar.ContextButtonClicked.subscribe(this, [this, own = button.ButtonStatic()](const auto& pressed) {
    if (isVisible() || &pressed == own.get()) SetVisible(!isVisible());
  });
  object().setParent(&contextBar.object());
  object().transform().setPosition(place_);
  object().transform().setScale(Vec3(hiddenScale));
  object().require<Widget>().setAlpha(0);
  object().setActive(false);
}

void PopOutAttachment::SetVisible(bool visible) {
  isVisible_ = visible;
  auto& frame = object().require<Widget>();
  Tweens& tweens = engine().tweens();
  tweens.killAll(object());
  tweens.killAll(frame);
  if (visible) object().setActive(true);
  constexpr double duration = 0.2;
  tweens.to(scaleOf(object()), Vec3(visible ? 1 : hiddenScale),
            {.duration = duration, .curve = visible ? Ease::backOut : Ease::quadIn});
  tweens.to(alphaOf(frame), visible ? 1 : 0,
            {.duration = duration, .onCompleted = [this, visible] { object().setActive(visible); }});
}

void AdviceAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  button_ = button;
  const Vec3 place = object().transform().position();
  object().setParent(&contextBar.object());
  object().transform().setPosition(place);
  OnFrame();
}

void AdviceAttachment::OnFrame() {
  object().require<Widget>().setAlpha(button_ && !button_->Enabled() ? 1 : 0);
}

void VolumeAttachment::describe(TypeBuilder<VolumeAttachment>& type) {
  type.base<PopOutAttachment>();
  type.needs<&VolumeAttachment::slider_>();
}

void VolumeAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  view_ = SelectedEntity();
  if (!view_) return object().destroy();
  slider_->setValue(static_cast<float>(view_->getVolume()) / 100);
  slider_->changed.subscribe(this, [this](float volume) {
    if (view_) view_->setVolume(truncateTo<int>(roundHalfEven(volume * 100)));
  });
  PopOutAttachment::Init(contextBar, button);
}

void VolumeAttachment::SetVisible(bool visible) {
  PopOutAttachment::SetVisible(visible);
  if (!visible && view_) view_->commitVolume(false);
}

void VolumeAttachment::OnDestroyed() {
  if (isVisible() && view_) view_->commitVolume(false);
}

}  // namespace quav
