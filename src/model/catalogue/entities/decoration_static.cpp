#include "model/catalogue/entities/decoration_static.h"

#include "model/catalogue/entities/monster_gene.h"

namespace quav {

void DecorationStatic::describe(TypeBuilder<DecorationStatic>& type) {
  type.base<WorldEntityStatic>();
  type.fields<&DecorationStatic::InstanceTemplate, &DecorationStatic::SmallIcon, &DecorationStatic::genes,
              &DecorationStatic::decorationType>();
}

std::vector<const MonsterGene*> DecorationStatic::getSortedGenes() const { return inCatalogueOrder(genes); }

}  // namespace quav
