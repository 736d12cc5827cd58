#include "menus/travel/satellite_island_info.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void SatelliteIslandInfo::describe(TypeBuilder<SatelliteIslandInfo>& type) {
  type.base<Component>();
  type.needs<&SatelliteIslandInfo::islandSprite_, &SatelliteIslandInfo::islandName_,
             &SatelliteIslandInfo::islandDesc_>();
  type.fields<&SatelliteIslandInfo::satelliteInfo_>();
}

void SatelliteIslandInfo::Init(std::int32_t islandId) {
  const auto* look = GameServerState::Instance().getStaticData()->islandContainer(islandId);
  if (!look) return;
  if (satelliteInfo_ && look->IslandInfo.get() == zodiacIsland() && satelliteInfo_->activeSelf()) {
    satelliteInfo_->setActive(false);
    const Rect free = Widget::boundsOf(std::array{satelliteInfo_.get()}, *satelliteInfo_);
    islandDesc_->setHeight(islandDesc_->height() + static_cast<int>(free.height));
  }
  showPicture(*islandSprite_, look->MapIcon);
  islandName_->setText(VykLocalization::getString(look->IslandInfo->islandName));
  islandDesc_->setText(VykLocalization::getString(look->IslandInfo->description));
}

}  // namespace quav
