#include "menus/context/contextbar_functions.h"

#include <algorithm>

#include "base/log.h"
#include "client/game_server_state.h"
#include "client/local/permission_manager.h"
#include "commands/friends/leaderboards.h"
#include "commands/islands/land.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/travelling.h"
#include "localization/vyk_localization.h"
#include "menus/context/context_bar_script.h"
#include "menus/goals/level_up_menu_script.h"
#include "menus/hud/hud_script.h"
#include "menus/social/visiting.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/profile.h"
#include "model/rules/roles.h"
#include "model/rules/work.h"
#include "ui/actions/player_action.h"
#include "ui/core/menu_script.h"
#include "ui/core/permissions.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

Grid* island() { return GameStateManager::Instance().grid.get(); }
UIManager& menus() { return *UIManager::Instance(); }
ContextBarScript& bar() { return *menus().hud->contextbar_; }

// --- menus

void openAlone(std::string_view menuName) {
  menus().PopAll();
  openMenu(menuName);
}

// As the view's own, which closes when that is deselected.
void openAbout(UIGameEntity& view, std::string_view menuName) {
  // A notice that is on its way out may still lie on top.
  view.HasMenu() ? view.CloseActiveMenu() : menus().PopMenu();
  MenuScript* menu = menus().PushMenu<MenuScript>(menuName);
  if (!menu) return;
  view.ActiveMenu = menu->object();
  menu->target = view.object();
  menu->Init();
}

void closeMenuOf(const UIGameEntity& view) {
  if (view.ActiveMenu && menus().TopMenu() == view.ActiveMenu.get()) menus().PopMenu();
}

bool isOnTop(std::string_view menuName) { return menus().TopMenu() && menus().TopMenu()->name() == menuName; }

// --- whoever knows the operation: a hotel, a vault's menu. Others don't mind.

void tellSelected(std::string_view operation) {
  if (UIGameEntity* view = SelectedEntity()) view->object().send(operation);
}
void tellScene(std::string_view operation) {
  if (const auto& root = GameStateManager::Instance().activeSceneRoot) root->send(operation);
}
void tellTopMenu(std::string_view operation) {
  if (SceneObject* menu = menus().TopMenu()) menu->send(operation);
}

// --- the actions that take more than a line

void endMoving(void (Grid::*how)()) {
  Grid* grid = island();
  if (!grid || !grid->MovingEntity) return;
  (grid->*how)();
  if (!bar().QueuedContext()) bar().ShowDefault();
}

void moveObject() {
  UIGameEntity* view = SelectedEntity();
  if (!view) return;
  closeMenuOf(*view);
  island()->LiftGameEntity(*view, true);
}

void sell() {
  UIGameEntity* view = SelectedEntity();
  if (!view) return;
  closeMenuOf(*view);
  view->SellEntity();
}

void store() {
  if (UIGameEntity* view = SelectedEntity()) island()->StoreGameEntityOnce(*view);
}

void upgrade() {
  UIGameEntity* view = SelectedEntity();
  if (!view || view->Type() == EntityType::MONSTER) return;
  openAbout(*view, "menu_upgrade");
}

void showBreeding() {
  UIGameEntity* view = SelectedEntity();
  const auto* ground = view ? dynamic_cast<const Structure*>(view->InstanceItem().get()) : nullptr;
  if (!ground) return;
  if (hasFreeSlot(*ground)) return openAbout(*view, "menu_breeding");
  menus().DisplayNotification("ERROR_INSUFFICIENT_CRAFTING_SLOTS");
}

void showInfo() {
  if (UIGameEntity* view = SelectedEntity()) return openAbout(*view, "menu_info");
  menus().PopMenu();
  openMenu("menu_info");
}

void hideInfo() {
  if (!isOnTop("menu_info")) return;
  menus().PopMenu();
  bar().ShowDefault();
}

void showMap() {
  if (GameStateManager::Instance().GetCurrentIslandId() == coreIslandId() && island()) {
    island()->DeselectEntity();
  }
  openMenu("menu_map");
}

void likeIsland() {
  act<GameIslandVote>({.showsError = false}, getPlayerUserID(),
                      GameStateManager::Instance().GetCurrentIslandId());
  bar().SetButtonEnabled("ContextButton_RateIsland", false);
}

void buyZodiacMonster() {
  const auto progress = GameServerState::Instance().activePlayer->getActiveBoardProgress();
  const auto* board = progress ? progress->getStaticData() : nullptr;
  if (!board || board->prizes.size() != 1 || !zodiacIsland()) return;
  const std::int32_t prize = board->prizes.front().prizeId;
  if (findDefinition<EntityStatic>(prize)) BuyMonster(zodiacIsland()->getDatabaseID(), prize);
}

struct Action {
  std::string_view name;
  void (*run)();
};

constexpr Action actions[] = {
    // --- what is selected, or in the player's hand
    {"MoveObject", moveObject},
    {"ConfirmMove", [] { endMoving(&Grid::ConfirmPlaceObject); }},
    {"CancelMove", [] { endMoving(&Grid::CancelPlaceObject); }},
    {"FlipMovingObject",
     [] {
       if (island()) island()->FlipMovingObject();
     }},
    {"DisplaySellConfirmation", sell},
    {"StoreEntity", store},
    {"StoreDecoration",
     [] {
       if (SelectedEntity() && SelectedEntity()->Type() != EntityType::MONSTER) store();
     }},
    {"DeselectEntity",
     [] {
       if (SelectedEntity()) island()->DeselectEntity();
     }},
    {"MuteObject",
     [] {
       if (SelectedEntity()) SelectedEntity()->Mute();
     }},
    {"SpeedUpEntity",
     [] {
       if (SelectedEntity()) SelectedEntity()->ConfirmSpeedUp();
     }},
    {"ResetOrder",
     [] {
       if (SelectedEntity()) SelectedEntity()->RequestNewOrder();
     }},
    {"ShowInfo", showInfo},
    {"HideInfo", hideInfo},
    {"UpgradeObject", upgrade},
    {"ShowBreeding", showBreeding},

    // --- what only some views can do
    {"BeginStoringMonsters", [] { tellSelected("BeginStoring"); }},
    {"CancelStoring", [] { tellSelected("CancelStoring"); }},
    {"ConfirmStoring", [] { tellSelected("ConfirmStoring"); }},
    {"CollectCoin", [] { tellSelected("CollectCoin"); }},
    {"RemoveObstacle", [] { tellSelected("DestroyObstacle"); }},
    {"ObservatoryGaze", [] { tellSelected("Gaze"); }},

    // --- what only some menus can do
    {"ToggleFeedOrder",
     [] {
       UIGameEntity* view = SelectedEntity();
       if (view && view->ActiveMenu) view->ActiveMenu->send("ToggleMenuState");
     }},
    {"RetryBreedingCombination", [] { tellTopMenu("ShowRetryBreedingConfirmation"); }},
    {"DestroySelectedItem", [] { tellTopMenu("DestroySelectedItem"); }},
    {"ConfirmFieldOfView", [] { tellTopMenu("ConfirmFieldOfView"); }},
    {"CancelFieldOfView", [] { tellTopMenu("CancelFieldOfView"); }},
    {"ShowAddFriend", [] { tellTopMenu("ShowAddFriend"); }},
    {"ShowMyProfile",
     [] {
       if (!isOnTop("menu_friends")) return;
       whenPermitted(PermissionManager::displayNameKey, "PERMISSION_DISPLAY_NAME", [] {
         // The notice may still be leaving.
         if (SceneObject* friends = menus().FindActiveMenuByName("menu_friends")) {
           friends->send("DisplayMyProfile");
         }
       });
     }},
    {"ToggleFavourite", [] { tellTopMenu("ToggleFavourite"); }},
    {"VisitIsland", [] { tellTopMenu("VisitIsland"); }},
    {"RemoveFriend", [] { tellTopMenu("RemoveFriend"); }},

    // --- menus
    {"PopMenu", [] { menus().PopMenu(); }},
    {"PopAll",
     [] {
       menus().PopAll();
       bar().ShowDefault();
     }},
    {"ShowStore", [] { openAlone("menu_blade"); }},
    {"ShowMap", showMap},
    {"ShowBullitinBoard", [] { openAlone("menu_bulletinboard"); }},
    {"ShowMarket", [] { openMenu("menu_market"); }},
    {"ShowLevelUp",
     [] { LevelUpMenuScript::celebrate(GameServerState::Instance().activePlayer->info.level); }},
    {"ShowOptions", [] { openMenu("menu_options"); }},
    {"ViewTopIslands",
     [] {
       if (!isOnTop("menu_topislands")) openAlone("menu_topislands");
     }},
    {"ShowFriends",
     [] {
       whenPermitted(PermissionManager::friendsKey, "PERMISSION_FRIENDS", [] { openMenu("menu_friends"); });
     }},
    {"ShowLeaderboards",
     [] {
       whenPermitted(PermissionManager::skyshipKey, "PERMISSION_SOCIAL_MENU", [] {
         if (UIGameEntity* view = SelectedEntity()) openAbout(*view, "menu_leaderboards");
       });
     }},
    {"DisplaySatelliteHelp", [] { openMenu("menu_satellite_help"); }},

    // --- other islands
    {"VisitRandom", [] { visitPlayer("", 0, Localize_Get("LABEL_RANDOM_ISLAND")); }},
    {"LikeIsland", likeIsland},
    {"LeaveFriendIsland", [] { menus().LeaveFriendIsland(); }},

    // --- the star chart
    {"BuyZodiacMonster", buyZodiacMonster},
    {"RollDice", [] { tellScene("RollDice"); }},
    {"BuyOutStarChart", [] { tellScene("DisplayBoardBuyout"); }},
    {"LeaveStarChart", [] { tellScene("GoHome"); }},

    // --- nothing any more; older buttons still name them
    {"ShowAirship", [] {}},
    {"ForceUpgrade", [] {}},
    {"SetFavourite", [] {}},  // monsters see for themselves whether they are one
    {"ShowSyncFBFriends", [] {}},
    {"TestBreedingCombination", [] {}},
    {"PrintRecipeDiamondValue", [] {}},
};

}  // namespace

void runContextAction(std::string_view name) {
  const Action* action = std::ranges::find(actions, name, &Action::name);
  if (action != std::end(actions)) return action->run();
  if (!menus().HasMenu(name)) return Log::warning("The context bar has no action {}", name);
  UIGameEntity* view = SelectedEntity();
  view ? openAbout(*view, name) : static_cast<void>(openMenu(name));
}

UIGameEntity* SelectedEntity() {
  const Grid* grid = island();
  return grid ? grid->SelectedEntity.get() : nullptr;
}

void BuyMonster(std::int32_t islandId, std::int32_t entityId) {
  GameServerState& game = GameServerState::Instance();
  if (GameStateManager::Instance().GetCurrentIslandId() == islandId) return showInShop(entityId);
  if (!game.activePlayer->hasIsland(islandId)) act<GameAddIsland>({.showsError = false}, islandId);
  menus().PopAll();
  travelTo(islandId, false, [entityId] { showInShop(entityId); });
}

}  // namespace quav
