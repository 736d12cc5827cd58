#include "menus/market/market_menu_user.h"

#include <limits>

#include "base/format.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/market/stall.h"
#include "commands/market/views.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "localization/vyk_localization.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "menus/market/market_buy_confirmation_script.h"
#include "menus/market/market_entry_user.h"
#include "menus/market/market_roads.h"
#include "menus/market/modify_listing_manager.h"
#include "menus/market/sell_item_process_manager.h"
#include "menus/social/friends_list.h"
#include "menus/social/player_names.h"
#include "menus/social/visiting.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/last_viewed.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/actions/server_news.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

void MarketMenuUser::describe(TypeBuilder<MarketMenuUser>& type) {
  using Menu = MarketMenuUser;
  type.base<MenuScript>();
  type.fields<&Menu::titleLabel_, &Menu::friendsContextButton_>();
  type.needs<&Menu::list_, &Menu::loadingSpinner_, &Menu::unreachable_, &Menu::own_, &Menu::grid_,
             &Menu::flowRoot_, &Menu::back_, &Menu::close_, &Menu::visitIsland_, &Menu::entryTemplate_,
             &Menu::sellItemProcess_, &Menu::modifyListing_, &Menu::friendsListTemplate_, &Menu::frame_,
             &Menu::friendsListRoot_>();
  type.operation("FetchMarket", static_cast<void (Menu::*)(const std::string&)>(&Menu::FetchMarket));
  type.operation("GoBack", &Menu::GoBack);
  type.operation("VisitOwnersIsland", &Menu::VisitOwnersIsland);
}

void MarketMenuUser::Init() {
  // Over a workshop, say, whose buttons would close what the player comes back to.
  liesOverOthers_ = !target && !GameServerState::Instance().isVisiting();
  if (liesOverOthers_) {
    context = nullptr;
    HudPort::current().Disable();
  }
  MenuScript::Init();
  showCurrencies(true);
  const auto& hud = UIManager::Instance()->hud;
  if (!hud) return;
  hud->contextbar_->ContextButtonClicked.subscribe(this, [this](const ContextButtonStatic& button) {
    if (&button == friendsContextButton_.get()) showFriends();
  });
}

void MarketMenuUser::Pop() {
  MenuScript::Pop();
  showCurrencies(false);
  liesOverOthers_ ? HudPort::current().Enable() : HudPort::current().ShowDefault();
}

// On another's island they are hidden, but here the player pays.
void MarketMenuUser::showCurrencies(bool visible) {
  const auto manager = UIManager::Instance();
  if (!manager->hud || !GameServerState::Instance().isVisiting()) return;
  manager->hud->SetHUDComponentsEnabled(visible, manager->hud->currencyToggleable);
}

// --- whose stall it is

void MarketMenuUser::FetchMarket(const std::string& userId) {
  fetching_.stop();
  const bool isOwn = userId == GameServerState::Instance().activePlayer->info.userId;
  if (std::exchange(isOwn_, isOwn) != isOwn) grid_->clear();
  unreachable_->setActive(false);
  fetching_ = startRoutine(isOwn_ ? showOwn() : fetch(userId));
}

void MarketMenuUser::FetchMarket(const std::string& userId, const MarketListing& sought) {
  returnToPaper_ = true;
  sought_ = sought;
  showList(true);
  FetchMarket(userId);
}

// It is there at once. The server then says what was sold, however late.
Routine<> MarketMenuUser::showOwn() {
  GameServerState& game = GameServerState::Instance();
  populate();
  list_->getInChildren<ScrollView>()->resetPosition();
  act<GameMarketView>({.showsError = false}, game.activePlayer->info.userId);
  while (co_await heard(game.marketupdated, std::numeric_limits<double>::infinity())) populate();
}

Routine<> MarketMenuUser::fetch(std::string userId) {
  GameServerState& game = GameServerState::Instance();
  ScrollView& view = *list_->getInChildren<ScrollView>();
  grid_->clear();
  own_->setActive(false);
  visitIsland_->setActive(false);
  loadingSpinner_->setActive(true);
  bool isThere = false;
  if (act<GameMarketView>({.showsError = false}, userId)) {
    // Another stall may come first, if the player has looked at that one before.
    while (!isThere && co_await heard(game.marketupdated)) {
      others_ = game.lastViewed->market;
      isThere = others_ && others_->owner && others_->owner->user == userId;
    }
  }
  loadingSpinner_->setActive(false);
  unreachable_->setActive(!isThere);
  if (isThere) populate();
  view.resetPosition();
  if (sought_) focusOn(*std::exchange(sought_, std::nullopt));
}

// Commands change the player's own at once.
const PlayerMarket& MarketMenuUser::stall() const {
  return isOwn_ ? *GameServerState::Instance().activePlayer->market : *others_;
}

void MarketMenuUser::populate() {
  const GameServerState& game = GameServerState::Instance();
  const PlayerMarket& shown = stall();
  const std::string name = isOwn_ ? game.activePlayer->info.displayName : shown.owner->playerName;
  titleLabel_->setText(
      formatText(Localize_Get("LABEL_PLAYER_MARKET_TITLE"), playerName(name, "LABEL_NEW_PLAYER")));
  visitIsland_->setActive(!isOwn_ && shown.owner->user != game.uiPlayer->info.userId);
  own_->setActive(isOwn_);
  // Those that are there stay: the player may just be tapping one while the server's news come.
  SceneObject& tiles = grid_->object();
  for (std::int32_t slot = 0; slot < tuning().marketMaxSlots; ++slot) {
    if (slot == std::ssize(tiles.children())) addTile(slot);
    tiles.children()[slot]->require<MarketEntryUser>().Init(shown, slot, isOwn_);
  }
  grid_->reposition();
}

void MarketMenuUser::addTile(std::int32_t slot) {
  auto& entry = entryTemplate_->copy(scene(), &grid_->object()).require<MarketEntryUser>();
  entry.object().setName(fmt::format("market_entry_{:03}", slot));
  entry.Chosen.subscribe(this, [this, &entry] { use(entry); });
}

// Brings it into the middle, and points to it.
void MarketMenuUser::focusOn(const MarketListing& listing) {
  for (MarketEntryUser* entry : grid_->object().allInChildren<MarketEntryUser>()) {
    if (!entry->listing.isSameAs(listing)) continue;
    ScrollView& view = *list_->getInChildren<ScrollView>();
    const Vec3 place = view.object().transform().pointToLocal(entry->object().transform().worldPosition());
    view.moveBy({view.panel().rect().center().x - place.x, 0});
    view.restrictWithinBounds();
    return entry->object().require<TweenScale>().playFromStart();
  }
}

// --- the slots

void MarketMenuUser::use(MarketEntryUser& entry) {
  if (isClosing() || beginning_.running()) return;
  using State = MarketEntryUser::State;
  const State state = entry.state();
  if (!isOwn_) {
    if (state == State::offered) buy(entry);
  } else if (state == State::empty || state == State::offered) {
    beginning_ = startRoutine(beginAt(entry));
  } else if (state == State::sold) {
    collect(entry);
  } else if (state == State::forSale) {
    startRoutine(unlockSlot());
  }
}

void MarketMenuUser::collect(MarketEntryUser& entry) {
  const ActionOptions options{.source = &entry.object(), .showsError = false};
  if (act<GameMarketCollect>(options, entry.slotIndex)) populate();
}

Routine<> MarketMenuUser::unlockSlot() {
  GameServerState& game = GameServerState::Instance();
  const auto offered = game.command<GameMarketUnlockSlot>();
  game.applyBestOffer(*offered);
  const InventoryEntityPtr price = offered->cost(*game.activePlayer).front();
  const std::string question = VykLocalization::getString(
      "CONFIRMATION_PURCHASE_MARKET_SLOT", {{"{CURRENCY_TYPE}", nameOf(*price->entity.Object())},
                                            {"{CURRENCY_COUNT}", groupedNumber(price->count)}});
  if (co_await confirm(question) && act<GameMarketUnlockSlot>({.promised = offered})) populate();
}

void MarketMenuUser::buy(MarketEntryUser& entry) {
  auto* popup = MarketBuyConfirmationScript::Push();
  if (!popup) return;
  popup->Init({entry.listing, *stall().owner});
  // Where others were faster, more may have changed.
  popup->Gone.subscribe(&entry, [this, &entry](bool isBought) {
    if (!isBought) return FetchMarket(stall().owner->user);
    others_->soldItems.try_emplace(entry.slotIndex);
    entry.Init(*others_, entry.slotIndex, false);
  });
}

// --- listing and changing

template <class Flow>
Flow& MarketMenuUser::beginFlow(const std::shared_ptr<Template>& flow) {
  auto& begun = flow->copy(scene(), flowRoot_.get()).template require<Flow>();
  begun.Complete.subscribe(this, &MarketMenuUser::endFlow);
  closeFriends();
  HudPort::current().Hide();
  showList(false);
  return begun;
}

// The slot that it is about leaves the stall on the left, and the others on the right.
Routine<> MarketMenuUser::beginAt(Ref<MarketEntryUser> entry) {
  const TweenOptions leaving{.duration = 0.35, .curve = Ease::quadIn};
  fetching_.stop();  // news would put it back
  SceneObject &tile = entry->object(), &tiles = grid_->object();
  const Rect area = tile.require<Widget>().rect();
  const Rect view = list_->getInChildren<ScrollView>()->panel().rect();
  const Vec3 place = tile.transform().position(), home = tiles.transform().position();
  const Vec3 aside(view.right(), home.y, home.z);
  const Vec3 outside(-area.width / 2 - view.width - aside.x,
                     place.y + (place.y >= 0 ? -area.height : area.height) / 2, 0);
  tile.require<TweenScale>().playFromStart();
  engine().tweens().to(positionOf(tiles), aside, leaving);
  co_await engine().tweens().to(positionOf(tile), outside, leaving);
  if (isClosing()) co_return;
  grid_->object().transform().setPosition(home);  // for when the stall is shown again
  if (entry->state() == MarketEntryUser::State::empty) {
    beginFlow<SellItemProcessManager>(sellItemProcess_).Init(entry->slotIndex);
  } else {
    beginFlow<ModifyListingManager>(modifyListing_).Init(entry->listing);
  }
}

void MarketMenuUser::endFlow() {
  clearFlow();
  HudPort::current().Show();
  if (friendsList_) friendsList_->DeselectAll();
  showsFriend_ = false;
  showList(true);
  FetchMarket(GameServerState::Instance().uiPlayer->info.userId);  // a visitor began at the host's
}

void MarketMenuUser::clearFlow() {
  while (!flowRoot_->children().empty()) flowRoot_->children().front()->destroy();
}

void MarketMenuUser::showList(bool visible) {
  fetching_.stop();
  loadingSpinner_->setActive(false);
  unreachable_->setActive(false);
  list_->setActive(visible);
  const bool leadsBack = !visible || returnToPaper_;  // and nowhere else
  back_->setActive(leadsBack || showsFriend_);
  close_->setActive(!leadsBack);
}

void MarketMenuUser::GoBack() {
  if (isClosing()) return MenuScript::AndroidBackPressed();
  if (!flowRoot_->children().empty() || showsFriend_) return endFlow();
  CloseMenu();
}

// --- friends

void MarketMenuUser::showFriends() {
  if (friendsList_ || isClosing() || !flowRoot_->children().empty()) return;
  resizeFrame(true);
  friendsList_ = friendsListTemplate_->copy(scene(), friendsListRoot_.get()).getInChildren<FriendsList>();
  friendsList_->CloseButtonPressed.subscribe(this, &MarketMenuUser::closeFriends);
  friendsList_->FriendEntrySelected.subscribe(this, [this](const std::shared_ptr<Friend>& chosen) {
    if (beginning_.running()) return;  // the list is about to close
    showsFriend_ = true;
    showList(true);
    FetchMarket(chosen->userId);
  });
  friendsList_->Init();
}

void MarketMenuUser::closeFriends() {
  if (!friendsList_) return;
  friendsList_ = nullptr;
  friendsListRoot_->children().front()->destroy();
  resizeFrame(false);
}

void MarketMenuUser::resizeFrame(bool contracted) {
  frame_->require<TweenPosition>().play(contracted);
  frame_->require<TweenSize>().play(contracted);
}

// --- leaving

void MarketMenuUser::VisitOwnersIsland() {
  const MarketOwner& owner = *stall().owner;
  visitPlayer(owner.user, coreIslandId(), owner.playerName);
}

void MarketMenuUser::CloseMenu() {
  if (isClosing() || !returnToPaper_) {
    // The stall on the island takes its menu along.
    if (isClosing() || !target || !MenuSurroundings::current().deselect(*target)) MenuScript::CloseMenu();
    return;
  }
  if (soughtItems.empty()) return void(followWith(*this, "menu_market_newspaper"));
  MenuScript::CloseMenu();
  showSellersOf(soughtItems);
}

}  // namespace quav
