#include "menus/monsters/monster_card.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_info.h"

namespace quav {

void MonsterCard::describe(TypeBuilder<MonsterCard>& type) {
  type.base<Component>();
  type.needs<&MonsterCard::picture_, &MonsterCard::monsterName_, &MonsterCard::monsterSpecies_,
             &MonsterCard::monsterLevelLabel_, &MonsterCard::geneGrid_, &MonsterCard::geneTemplate_>();
}

void MonsterCard::Show(const Monster& monster) {
  const MonsterStatic& kind = *monster.getMonsterStatic();
  showPicture(*picture_, kind.IconRef);
  monsterName_->setText(monster.name);
  monsterSpecies_->setText(nameOf(kind));
  monsterLevelLabel_->setText(std::to_string(monster.getLevel()));
  showGenes(kind.getSortedGenes(), *geneTemplate_, *geneGrid_);
}

}  // namespace quav
