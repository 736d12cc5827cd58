#include "menus/travel/teleport_island_entry.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/travel/satellite_help_menu_script.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/player/entities/monster.h"
#include "model/player/island.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void TeleportIslandEntry::describe(TypeBuilder<TeleportIslandEntry>& type) {
  type.base<Component>();
  type.needs<&TeleportIslandEntry::islandSprite_, &TeleportIslandEntry::islandName_,
             &TeleportIslandEntry::notificationLabel_, &TeleportIslandEntry::levelLabel_,
             &TeleportIslandEntry::islandMonsterNumber_, &TeleportIslandEntry::selection_,
             &TeleportIslandEntry::satelliteButton>();
  type.operation("Pressed", &TeleportIslandEntry::Pressed);
  type.operation("DisplayIslandInfo", &TeleportIslandEntry::DisplayIslandInfo);
}

void TeleportIslandEntry::Init(const IslandStatic& shown, std::vector<std::shared_ptr<Monster>> candidates) {
  island = &shown;
  monsters = std::move(candidates);
  object().setName(shown.islandName);
  const auto isGrown = [&](const auto& monster) { return monster->getLevel() >= shown.teleportLevel; };
  notificationLabel_->setText(std::to_string(std::ranges::count_if(monsters, isGrown)));
  if (const auto* look = GameServerState::Instance().getStaticData()->islandContainer(shown.databaseId)) {
    showPicture(*islandSprite_, look->Icon);
  }
  islandName_->setText(VykLocalization::getString(shown.islandName));
  levelLabel_->setText(
      VykLocalization::getString("LABEL_TELEPORT_ENTRY_MONSTER_LEVEL",
                                 {{"{TELEPORT_MONSTER_LEVEL}", std::to_string(shown.teleportLevel)}}));
  islandMonsterNumber_->setText(
      GameServerState::Instance().local->OwnedOfTotalMonsterString(shown.databaseId));
  SetSelected(false);
}

void TeleportIslandEntry::SetSelected(bool selected) {
  object().require<Button>().setUsable(!selected);
  selection_->setActive(selected);
}

void TeleportIslandEntry::DisplayIslandInfo() {
  const Ref<MenuScript> menu = object().getInParents<MenuScript>();
  auto* help = SatelliteHelpMenuScript::showMonsters(island->databaseId);
  if (!menu || !help) return;
  menu->object().setActive(false);
  help->SetOnCloseCallback([menu] {
    if (menu) menu->object().setActive(true);
  });
}

}  // namespace quav
