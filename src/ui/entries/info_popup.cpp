#include "ui/entries/info_popup.h"

#include "base/format.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "ui/core/menu_surroundings.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_info.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void InfoPopup::describe(TypeBuilder<InfoPopup>& type) {
  type.base<Component>();
  type.needs<&InfoPopup::entitySprite_, &InfoPopup::entityName_>();
  type.fields<&InfoPopup::entityDescription_, &InfoPopup::currencySprite_, &InfoPopup::currencyAmount_,
              &InfoPopup::bedsLabel_, &InfoPopup::geneGrid_, &InfoPopup::geneTemplate_>();
}

void InfoPopup::DisplayEntity(const EntityStatic& entity) {
  showPicture(*entitySprite_, entity);
  entityName_->setText(nameOf(entity));
  if (entityDescription_) entityDescription_->setText(VykLocalization::getString(entity.description));
  if (currencySprite_ && currencyAmount_) showPrice(entity);
  showMonster(entity);
}

void InfoPopup::showPrice(const EntityStatic& entity) {
  const InventoryEntityList cost = entity.getCost(MenuSurroundings::current().currentIsland());
  const EntityStatic* currency = cost.empty() ? nullptr : cost.front()->entity.Object();
  const bool isForSale = currency && entity.storeVisible && entity.getType() != EntityType::GENERIC;
  currencySprite_->object().setActive(isForSale);
  currencyAmount_->object().setActive(isForSale);
  if (!isForSale) return;
  showPicture(*currencySprite_, currency->IconRef);
  ApplyProperties(currency->fontProperties, *currencyAmount_);
  currencyAmount_->setText(formatText("{0:n0}", cost.front()->count));
}

void InfoPopup::showMonster(const EntityStatic& entity) {
  const auto* monster = dynamic_cast<const MonsterStatic*>(&entity);
  if (bedsLabel_) {
    bedsLabel_->object().setActive(monster != nullptr);
    if (monster) bedsLabel_->setText(formatText("{0}: {1}", Localize_Get("STAT_TITLE_BEDS"), monster->beds));
  }
  if (!geneGrid_ || !geneTemplate_) return;
  showGenes(monster ? monster->getSortedGenes() : std::vector<const MonsterGene*>(), *geneTemplate_,
            *geneGrid_);
}

}  // namespace quav
