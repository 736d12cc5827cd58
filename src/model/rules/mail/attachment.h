#pragma once

#include <cstdint>
#include <string>

#include "base/numbers.h"
#include "model/json_keys.h"

namespace quav {

// So many of one catalogue entry, in a mail.
class Attachment {
 public:
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  std::int32_t uncollected() const { return wrappingSubtract(amount, numCollected); }
  bool allCollected() const { return numCollected == amount; }
  void collect(std::int32_t number) { numCollected = wrappingAdd(numCollected, number); }

  std::int32_t dbId = 0;
  std::int32_t amount = 0;
  std::int32_t numCollected = 0;
  std::int32_t level = 0;
  std::int32_t islandId = 0;  // the only one where it may be placed; 0 for any
  std::string rewardId;       // the sender's
  // Of a monster or structure.
  std::int32_t slots = 0;
  std::int32_t creditValue = 0;
  std::int32_t flags = 0;
};

}  // namespace quav
