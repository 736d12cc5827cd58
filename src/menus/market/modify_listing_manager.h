#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "model/rules/market/player_market.h"

namespace quav {

class BoundItemQuantitySlider;
class Label;
class MarketTile;
class Toggle;

// Something that the player has listed: it can become cheaper, come back for a fee, or be thrown away. For a
// while after each change of a price only the last is possible.
class ModifyListingManager final : public Component {
 public:
  static void describe(TypeBuilder<ModifyListingManager>& type);

  void Init(const MarketListing& listed);
  void SubmitListingModification();
  void DelistItem();
  void ConfirmTrashSlot();
  Event<> Complete;

  void OnFrame() override;

 private:
  bool isGone() const;
  std::int64_t secondsToWait() const;
  std::string delayText() const;
  Routine<> delist();

  MarketListing listing_;
  Ref<MarketTile> itemDisplay_;
  Ref<Toggle> modifyTab_, delistTab_, trashTab_;
  Ref<SceneObject> modifyContent_, delistContent_, trashContent_;
  Ref<BoundItemQuantitySlider> quantitySlider_;
  Ref<SceneObject> cannotIncreasePopup_;  // for who tries to
  Ref<Toggle> advertiseInMarket_;
  Ref<Label> delistCostLabel_;
  Ref<Label> timerLabel_;
  Ref<SceneObject> waiting_;  // covers all that can be touched
};

}  // namespace quav
