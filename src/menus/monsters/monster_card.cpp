#include "menus/monsters/monster_card.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/monster_gene.h"
#include "model/catalogue/monster_static.h"
#include "model/player/monster.h"
#include "ui/widgets/catalogue_looks.h"
#include "ui/widgets/entity_info.h"

namespace quav {

void MonsterCard::describe(TypeBuilder<MonsterCard>& type) {
  type.base<Component>();
  type.needs<&MonsterCard::picture_, &MonsterCard::monsterName_, &MonsterCard::monsterSpecies_,
             &MonsterCard::monsterLevelLabel_, &MonsterCard::geneGrid_>();
  type.fields<&MonsterCard::geneTemplate_>();
}

void MonsterCard::Show(const Monster& monster) {
  const MonsterStatic& kind = *monster.getMonsterStatic();
  showPicture(*picture_, kind.IconRef);
  monsterName_->setText(monster.name);
  monsterSpecies_->setText(nameOf(kind));
  monsterLevelLabel_->setText(std::to_string(monster.getLevel()));
  for (const MonsterGene* gene : kind.getSortedGenes()) {
    if (gene->IconRef.isNull()) continue;
    geneTemplate_->copy(scene(), &geneGrid_->object()).require<GeneEntryScript>().Init(*gene);
  }
  geneGrid_->reposition();
}

}  // namespace quav
