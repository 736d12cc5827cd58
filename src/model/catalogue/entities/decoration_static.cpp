#include "model/catalogue/entities/decoration_static.h"

#include "model/catalogue/entities/monster_gene.h"

namespace quav {

std::shared_ptr<DecorationStatic> DecorationStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<DecorationStatic>(dataFormat, json);
}

void DecorationStatic::describe(TypeBuilder<DecorationStatic>& type) {
  type.base<WorldEntityStatic>();
  type.fields<&DecorationStatic::InstanceTemplate, &DecorationStatic::SmallIcon, &DecorationStatic::genes,
              &DecorationStatic::decorationType>();
}

std::vector<const MonsterGene*> DecorationStatic::getSortedGenes() const { return inCatalogueOrder(genes); }

}  // namespace quav
