#include "menus/travel/satellite_help_menu_script.h"

#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "island/game_state_manager.h"
#include "menus/context/contextbar_functions.h"
#include "menus/travel/satellite_island_info.h"
#include "menus/travel/satellite_monster_list.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

void SatelliteHelpMenuScript::describe(TypeBuilder<SatelliteHelpMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&SatelliteHelpMenuScript::islandInfo_, &SatelliteHelpMenuScript::coreIslandInfo_,
             &SatelliteHelpMenuScript::monsterList_, &SatelliteHelpMenuScript::infoTab_,
             &SatelliteHelpMenuScript::coreIslandInfoTab_, &SatelliteHelpMenuScript::monstersTab_>();
  type.operation("SetVisibleCategory", &SatelliteHelpMenuScript::SetVisibleCategory);
}

SatelliteHelpMenuScript* SatelliteHelpMenuScript::showMonsters(std::int32_t islandId,
                                                               const std::string& parentMenu) {
  auto* menu = UIManager::Instance()->PushMenu<SatelliteHelpMenuScript>("menu_satellite_help");
  if (!menu) return nullptr;
  menu->Init(islandId);
  menu->parentMenu_ = parentMenu;
  menu->SetTabActive(Tabs::ISLAND_INFO, false);
  menu->SetTabActive(Tabs::CORE_ISLAND, islandId == coreIslandId());
  menu->SetTabActive(Tabs::MONSTER_LIST, true);
  menu->SetVisibleCategory(Tabs::MONSTER_LIST);
  return menu;
}

void SatelliteHelpMenuScript::Init() {
  const std::int32_t here = GameStateManager::Instance().GetCurrentIslandId();
  const bool isCore = here == coreIslandId();
  Init(here);
  SetTabActive(Tabs::ISLAND_INFO, !isCore);
  SetTabActive(Tabs::CORE_ISLAND, isCore);
  SetTabActive(Tabs::MONSTER_LIST, false);
  SetVisibleCategory(isCore ? Tabs::CORE_ISLAND : Tabs::ISLAND_INFO);
}

void SatelliteHelpMenuScript::Init(std::int32_t island) {
  islandId_ = island;
  ScaleToScreen();
  MenuScript::Init();
  HudPort::current().Disable();
}

void SatelliteHelpMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
  TransitionComplete();
}

// When all menus are closed for something else, the parent does not come back.
void SatelliteHelpMenuScript::CloseMenu() {
  MenuScript::CloseMenu();
  if (isClosing() && !parentMenu_.empty()) openMenu(std::exchange(parentMenu_, ""));
}

// --- tabs. The one that is shown cannot be pressed

const Ref<Button>& SatelliteHelpMenuScript::buttonOf(Tabs tab) const {
  return tab == Tabs::ISLAND_INFO ? infoTab_ : tab == Tabs::CORE_ISLAND ? coreIslandInfoTab_ : monstersTab_;
}

void SatelliteHelpMenuScript::SetTabActive(Tabs tab, bool active) {
  buttonOf(tab)->object().setActive(active);
}

void SatelliteHelpMenuScript::SetVisibleCategory(Tabs shown) {
  for (const Tabs tab : {Tabs::ISLAND_INFO, Tabs::CORE_ISLAND, Tabs::MONSTER_LIST}) {
    buttonOf(tab)->setUsable(tab != shown);
  }
  islandInfo_->object().setActive(shown == Tabs::ISLAND_INFO);
  coreIslandInfo_->object().setActive(shown == Tabs::CORE_ISLAND);
  monsterList_->object().setActive(shown == Tabs::MONSTER_LIST);
  if (shown == Tabs::ISLAND_INFO) islandInfo_->Init(islandId_);
  if (shown == Tabs::CORE_ISLAND) coreIslandInfo_->Init(islandId_);
  if (shown == Tabs::MONSTER_LIST) monsterList_->Init(islandId_);
}

}  // namespace quav
