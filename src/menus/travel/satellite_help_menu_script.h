#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class Button;
class SatelliteIslandInfo;
class SatelliteMonsterList;

// Explains an island: what it is, and who can live there.
class SatelliteHelpMenuScript final : public MenuScript {
 public:
  enum class Tabs { ISLAND_INFO, CORE_ISLAND, MONSTER_LIST };

  static void describe(TypeBuilder<SatelliteHelpMenuScript>& type);

  // Opens it for the monsters of an island. The parent is the name of a menu that comes back afterwards.
  static SatelliteHelpMenuScript* showMonsters(std::int32_t islandId, const std::string& parentMenu = "");

  void Init() override;  // for the island that is shown
  void Init(std::int32_t island);
  void SetVisibleCategory(Tabs tab);
  void SetTabActive(Tabs tab, bool active);
  void CloseMenu() override;

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }

 private:
  const Ref<Button>& buttonOf(Tabs tab) const;

  std::int32_t islandId_ = -1;
  std::string parentMenu_;
  Ref<SatelliteIslandInfo> islandInfo_, coreIslandInfo_;
  Ref<SatelliteMonsterList> monsterList_;
  Ref<Button> infoTab_, coreIslandInfoTab_, monstersTab_;
};

constexpr auto enumNames(SatelliteHelpMenuScript::Tabs) {
  return std::array{"ISLAND_INFO", "CORE_ISLAND", "MONSTER_LIST"};
}

}  // namespace quav
