#include "menus/links/deeplink_handler.h"

#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/travelling.h"
#include "menus/context/contextbar_functions.h"
#include "menus/hud/hud_script.h"
#include "menus/purchases/buying_products.h"
#include "menus/store/blade_menu_script.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/input_lock.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

GameStateManager& world() { return GameStateManager::Instance(); }

// The player looks at an island or the star chart, nothing is on its way, and nothing in their hand.
bool isAtRest() {
  const Ref<Grid>& grid = world().grid;
  return world().activeSceneRoot && !world().isTransitingIslands() && !world().isLoading() &&
         !InputLock::isHeld() && !(grid && grid->MovingEntity);
}

std::optional<EntityType> tabOf(const std::string& name) {
  if (name == "monster") return EntityType::MONSTER;
  if (name == "structure") return EntityType::STRUCTURE;
  if (name == "decoration") return EntityType::DECORATION;
  return {};
}

void closeMenus() {
  UIManager::Instance()->PopAll();
  if (HudPort& display = HudPort::current(); display.ViewModeEnabled()) display.SetViewModeEnabled(false);
  if (world().grid) world().grid->DeselectEntity();
}

// From a visit the player first comes home.
Routine<> goTo(std::int32_t islandId) {
  closeMenus();
  GameServerState& game = GameServerState::Instance();
  if (game.isVisiting()) {
    game.returnHome();
    co_await until([&game] { return !game.isVisiting() && isAtRest(); });
  }
  if (world().GetCurrentIslandId() == islandId) co_return;
  travelTo(islandId);
  co_await until(isAtRest);
}

// At that page, or else where the player left it.
void openShop(std::optional<EntityType> tab) {
  auto* shop = UIManager::Instance()->PushMenu<BladeMenuScript>("menu_blade");
  if (shop) tab ? shop->InitToType(*tab) : shop->Init();
}

}  // namespace

void DeeplinkHandler::describe(TypeBuilder<DeeplinkHandler>& type) {
  type.base<Component>();
  type.operation("parseAndHandleUrl", &DeeplinkHandler::parseAndHandleUrl);
}

void DeeplinkHandler::OnCreated() { engine().platform().links().setReceiver(object().name()); }

void DeeplinkHandler::parseAndHandleUrl(std::string address) {
  if (auto link = DeepLink::parse(address)) startRoutine(follow(std::move(*link)));
}

Routine<> DeeplinkHandler::follow(DeepLink link) {
  const int turn = ++links_;
  // Who is being shown around stays with that until it is over.
  co_await until([] { return isAtRest() && !TutorialPort::current().isTeaching(); });
  if (turn != links_) co_return;  // the player followed another one meanwhile
  if (!GameServerState::Instance().ready()) {
    Log::error("Could not process deep linking message, GameServerState is not ready: {}", link.action);
    co_return;
  }
  const auto key = [&link](const char* name) -> std::optional<std::string> {
    const auto found = link.keys.find(name);
    return found == link.keys.end() ? std::nullopt : std::optional(found->second);
  };
  const std::string& action = link.action;
  const auto id = key("id");
  if (action == "store" || action == "purchase") {
    if (!id) {
      Log::error("Could not process deep linking purhcase (no id)");
    } else if (action == "store") {
      co_await showStore(*id);
    } else {
      purchase(*id);
    }
  } else if (action == "ad") {
    const auto placement = key("placement");
    placement ? showAd(*placement) : Log::error("Could not process deep linking ad (no placement)");
  } else if (action == "appsettings") {
    if (const auto category = key("category")) showSettings(*category);
  } else if (action == "island") {
    const auto island = key("islandid");
    if (island) co_return co_await showIsland(*island, key("tab"));
    Log::error("Could not process deep linking (no island id)");
  } else {
    Log::error("Could not process deep linking message: {}", action);
  }
}

// --- each action

Routine<> DeeplinkHandler::showStore(std::string id) {
  if (const auto tab = tabOf(id)) {
    const std::int32_t here = world().GetCurrentIslandId();
    co_await goTo(here < 0 || GameServerState::Instance().isVisiting() ? coreIslandId() : here);
    co_return openShop(*tab);
  }
  const std::string company = "com.vellumfen.quav2.";
  const std::int32_t currency = id.starts_with(company + "coins")      ? CoinsID()
                                : id.starts_with(company + "diamonds") ? DiamondsID()
                                                                       : 0;
  const auto* money = findDefinition<EntityStatic>(currency);
  if (!money) co_return Log::error("Could not process deep linking purhcase: {}", id);
  closeMenus();
  UIManager::Instance()->hud->ShowStoreFor(*money, id);
}

void DeeplinkHandler::showAd(const std::string& placement) {
  MenuSurroundings& ads = MenuSurroundings::current();
  if (!ads.hasAd(placement)) {
    return Log::error("Could not process deep linking ad ({} not found)", placement);
  }
  ads.showAd(placement);
}

void DeeplinkHandler::purchase(const std::string& id) {
  const PurchasableItem* item = StoreCatalogConfiguration::Instance().getItemById(id);
  if (!item || !item->AvailableToPurchase) return;
  whenMoneyPermitted([self = Ref(this), item] {
    if (self) self->startRoutine(buyForMoney(*item, nullptr, true));
  });
}

// A desktop has no settings of its own for the game.
void DeeplinkHandler::showSettings(const std::string& category) {
  if (category != "privacy") {
    return Log::error("Could not process deep linking appsettings ({} not found)", category);
  }
  closeMenus();
  openMenu("menu_options");
}

Routine<> DeeplinkHandler::showIsland(std::string id, std::optional<std::string> tab) {
  const auto islandId = readNumber<std::int32_t>(id);
  const auto* island = islandId ? findDefinition<IslandStatic>(*islandId) : nullptr;
  if (!island || island == limboIsland()) co_return;
  if (GameServerState::Instance().isVisiting()) co_await goTo(coreIslandId());
  if (!co_await openIsland(*islandId)) co_return;
  co_await goTo(*islandId);
  if (tab) openShop(tabOf(*tab));
}

}  // namespace quav
