#include "menus/travel/info_satellite_menu_script.h"

#include <algorithm>

#include "base/containers.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "localization/vyk_localization.h"
#include "menus/travel/chromatic_button_entry_script.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/rules/rift.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_info.h"
#include "ui/widgets/fitted_animation.h"

namespace quav {

void InfoSatelliteMenuScript::describe(TypeBuilder<InfoSatelliteMenuScript>& type) {
  using Menu = InfoSatelliteMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::entityName_, &Menu::entityBeds_, &Menu::entityDesc_, &Menu::bedInfoEntry_,
             &Menu::scrollView_, &Menu::entityAnim_, &Menu::monsterGenes_, &Menu::chromaticButtonGrid_,
             &Menu::monsterGeneTemplate_, &Menu::chromaticButtonTemplate_>();
}

void InfoSatelliteMenuScript::Init(const MonsterStatic& monster, std::int32_t island,
                                   const std::vector<ChromaticColor>& colours) {
  ScaleToScreen();
  MenuScript::Init();
  islandId_ = island;
  const bool hasColours = monster.chromaticColor != ChromaticColor::Original;
  chromaticButtonGrid_->object().setActive(hasColours);
  if (hasColours) sortedColourRarity_ = GetSortedChromaticMonsters(monster.originalMonsterRef.Id(), false);
  const MonsterStatic* first = nullptr;
  for (const MonsterStatic* variant : sortedColourRarity_) {
    const bool isOwned = contains(colours, variant->chromaticColor);
    auto& button = chromaticButtonTemplate_->copy(scene(), &chromaticButtonGrid_->object())
                       .require<ChromaticButtonEntryScript>();
    button.Init(isOwned ? variant : nullptr, isOwned);
    button.clicked.subscribe(this, &InfoSatelliteMenuScript::SwapDisplaySprite);
    if (!isOwned) {
      button.object().require<Button>().setUsable(false, Change::atOnce);
      continue;
    }
    buttons_[variant->chromaticColor] = button;
    if (!first) first = variant;
  }
  chromaticButtonGrid_->reposition();

  showGenes(monster.getSortedGenes(), *monsterGeneTemplate_, *monsterGenes_);
  // Nobody needs a bed among the stars.
  bedInfoEntry_->setActive(!zodiacIsland() || zodiacIsland()->databaseId != island);
  entityBeds_->setText(std::to_string(monster.beds));
  show(first ? *first : monster);
}

void InfoSatelliteMenuScript::show(const MonsterStatic& variant) {
  selectedEntityStatic_ = &variant;
  for (const auto& [colour, button] : buttons_) button->SetSelected(colour == variant.chromaticColor);
  entityAnim_->ShowMonster(variant, false, islandId_);
  entityName_->setText(nameOf(variant));
  entityDesc_->setText(VykLocalization::getString(
      islandId_ == coreIslandId() ? variant.description : variant.getDescription(islandId_)));
  scrollView_->resetPosition();
}

void InfoSatelliteMenuScript::SwapDisplaySprite(ChromaticColor colour) {
  const auto variant = std::ranges::find(sortedColourRarity_, colour, &MonsterStatic::chromaticColor);
  if (variant != sortedColourRarity_.end() && *variant != selectedEntityStatic_) show(**variant);
}

}  // namespace quav
