#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

// In a popup about missing materials: the way to those who sell some of them, if anybody does.
class MarketLink final : public Component {
 public:
  static void describe(TypeBuilder<MarketLink>& type);
  void OnStarted() override;

  void SeeOffers();  // in place of the popup

 private:
  Routine<> findSellers();

  Ref<SceneObject> marketButton_;
  std::vector<std::int32_t> missing_;
};

}  // namespace quav
