#include "model/catalogue/decoration_static.h"

#include "model/catalogue/monster_gene.h"

namespace quav {

void DecorationStatic::describe(TypeBuilder<DecorationStatic>& type) {
  type.base<WorldEntityStatic>();
  type.field("InstanceTemplate", &DecorationStatic::InstanceTemplate);
  type.field("SmallIcon", &DecorationStatic::SmallIcon);
  type.field("genes", &DecorationStatic::genes);
  type.field("decorationType", &DecorationStatic::decorationType);
}

std::vector<const MonsterGene*> DecorationStatic::getSortedGenes() const { return inCatalogueOrder(genes); }

}  // namespace quav
