#include "model/rules/mail/gifts.h"

#include <algorithm>

#include "model/catalogue/entities/entity_static.h"
#include "model/rules/mail/mail.h"

namespace quav {

bool hasGifts(const Mail& mail) {
  return std::ranges::any_of(mail.entities, [](const auto& entry) {
    return !entry.second.allCollected() && findDefinition<EntityStatic>(entry.second.dbId);
  });
}

}  // namespace quav
