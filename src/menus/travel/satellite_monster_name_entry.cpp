#include "menus/travel/satellite_monster_name_entry.h"

#include <algorithm>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/singletons/resource_cleanup.h"
#include "localization/vyk_localization.h"
#include "menus/travel/chromatic_button_entry_script.h"
#include "menus/travel/info_satellite_menu_script.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/player_state.h"
#include "model/rules/rift.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_info.h"

namespace quav {

void SatelliteMonsterNameEntry::describe(TypeBuilder<SatelliteMonsterNameEntry>& type) {
  type.base<Component>();
  type.needs<&SatelliteMonsterNameEntry::monsterName_, &SatelliteMonsterNameEntry::monsterImage_,
             &SatelliteMonsterNameEntry::geneGrid_, &SatelliteMonsterNameEntry::chromaticButtonGrid_,
             &SatelliteMonsterNameEntry::geneTemplate_,
             &SatelliteMonsterNameEntry::chromaticButtonTemplate_>();
  type.operation("DisplayInfo", &SatelliteMonsterNameEntry::DisplayInfo);
}

void SatelliteMonsterNameEntry::OnDestroyed() { ResourceCleanup::afterPictures(); }

void SatelliteMonsterNameEntry::Init(const MonsterStatic& shown, bool owned, std::int32_t island,
                                     std::vector<ChromaticColor> colours) {
  monster_ = &shown;
  islandId_ = island;
  ownedChromatics_ = std::move(colours);
  object().setName(shown.entityName);

  const bool hasColours = shown.chromaticColor != ChromaticColor::Original;
  chromaticButtonGrid_->object().setActive(hasColours);
  if (hasColours) {
    constexpr std::size_t colours = 6;  // of a kind that the player does not have yet
    auto family = GetSortedChromaticMonsters(shown.originalMonsterRef.Id(), false);
    if (!owned) family.assign(colours, nullptr);
    for (const MonsterStatic* variant : family) {
      const bool isOwned = variant && contains(ownedChromatics_, variant->chromaticColor);
      chromaticButtonTemplate_->copy(scene(), &chromaticButtonGrid_->object())
          .require<ChromaticButtonEntryScript>()
          .Init(isOwned ? variant : nullptr, false);
      if (isOwned && !contains(ownedChromatics_, monster_->chromaticColor)) monster_ = variant;
    }
    chromaticButtonGrid_->reposition();
  }
  const auto* original = dynamic_cast<const MonsterStatic*>(shown.originalMonsterRef.Object());
  monsterName_->setText(!owned ? VykLocalization::getString("LABEL_UNKNOWN_MONSTER")
                        : hasColours && original
                            ? VykLocalization::getString(original->entityName + "_CHROMATIC")
                            : nameOf(shown));
  const bool isYoung = island == coreIslandId() || monster_->AdultIconRef.isNull();
  showPicture(*monsterImage_, isYoung ? monster_->IconRef : monster_->AdultIconRef);
  monsterImage_->setColor(owned ? Color{1, 1, 1, 1} : Color{0, 0, 0, 1});
  showGenes(shown.getSortedGenes(), *geneTemplate_, *geneGrid_);
  const bool isTooYoung = GameServerState::Instance().uiPlayer->info.level < shown.level;
  locked_ = isTooYoung || !owned;
  if (locked_) lock(shown);
}

void SatelliteMonsterNameEntry::lock(const MonsterStatic& shown) {
  object().require<Button>().setUsable(false, Change::atOnce);
  for (const SceneObject* part : object().children()) setDarkened(*part, true, 0.5f);
  if (GameServerState::Instance().uiPlayer->info.level >= shown.level) return;
  monsterName_->setText("[FF0000]" +
                        VykLocalization::getString("LABEL_MAP_ENTRY_UNLOCK_LEVEL",
                                                   {{"{UNLOCK_LEVEL}", std::to_string(shown.level)}}));
  monsterName_->setEffectColor({0.5f, -0.5f, -0.5f, 0.5f});
}

void SatelliteMonsterNameEntry::DisplayInfo() {
  if (!monster_ || locked_) return;
  const auto menus = UIManager::Instance();
  auto* panel = menus->PushMenu<InfoSatelliteMenuScript>("menu_satellite_info", menus->frontPopupRoot.get());
  if (panel) panel->Init(*monster_, islandId_, ownedChromatics_);
}

}  // namespace quav
