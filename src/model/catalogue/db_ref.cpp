#include "model/catalogue/db_ref.h"

#include <fmt/format.h>

namespace quav {

void throwMissingDefinition(std::int32_t id) {
  throw NotFoundError(fmt::format("the catalogue has no {}", id));
}

void keepForEver(std::shared_ptr<const void> definition) {
  static auto& kept = *new std::vector<std::shared_ptr<const void>>;  // also while the process ends
  kept.push_back(std::move(definition));
}

}  // namespace quav
