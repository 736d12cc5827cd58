#pragma once

#include "model/catalogue/entities/entity_static.h"
#include "model/player/server_time.h"

namespace quav {

// A marker that the server grants with a player's coupons.
class TokenStatic : public EntityStatic {
 public:
  static std::shared_ptr<TokenStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<TokenStatic>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<TokenStatic>& type) { type.base<EntityStatic>(); }

  std::int32_t maxCount = 0;
  ServerTime duration;         // a span, not a moment
  std::int32_t timeStamp = 0;  // the definition's id
};

}  // namespace quav
