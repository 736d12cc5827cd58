#pragma once

#include <cstdint>
#include <string>

#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

class PlayerState;

// Tells the ad service about the player, and has it find out what there is for them: once somebody plays,
// each hour, when they reach the third level, and once the server has learnt something from a purchase.
class AdDataRequester : public SingletonBehaviour<AdDataRequester> {
 public:
  static void describe(TypeBuilder<AdDataRequester>& type) { type.base<Component>(); }

  void OnCreated() override;
  void OnFrame() override;

 private:
  void requestMediationData(const PlayerState& player);
  void sendPrices();
  void waitFor(std::int64_t millis) { next_ = now() + millis; }
  std::int64_t now() const;

  std::int64_t next_ = 0;  // when to ask again; while a request is under way, when to give it up
  bool isAsking_ = false;
  int level_ = 0;
  bool hasBought_ = false, hasNews_ = false;
};

}  // namespace quav
