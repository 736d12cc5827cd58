#pragma once

#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "model/rules/market/player_market.h"

namespace quav {

class ItemQuantitySlider;
class Label;
class Layout;
class MarketTile;
class ProgressBar;
class Template;
class Toggle;
class VaultEntryScript;

// Puts something up for sale: the player drags it out of a list of what they have, and says how many there
// shall be and for how much.
class SellItemProcessManager final : public Component {
 public:
  static void describe(TypeBuilder<SellItemProcessManager>& type);

  void Init(std::int32_t slot);
  void FinishProcess();
  Event<> Complete;

 private:
  void fillList();
  void dropped(VaultEntryScript& tile);
  void tapped(VaultEntryScript& tile);
  void choose(VaultEntryScript& tile);
  void setQuantity(int quantity);
  void setPrice(int price);

  std::shared_ptr<Template> vaultEntryTemplate_;
  std::vector<Color> colors_;  // of the bar, by the room that is left in the vault
  Ref<Layout> itemGrid_;
  Ref<SceneObject> reparentTarget_, nothing_;
  Ref<MarketTile> itemDisplay_;
  Ref<SceneObject> instructions_, sliders_;
  Ref<ItemQuantitySlider> itemQuantity_, costQuantity_;
  Ref<Toggle> advertiseInMarket_;
  Ref<Label> capacityLabel_;
  Ref<ProgressBar> capacityBar_;

  Ref<VaultEntryScript> chosen_;
  MarketListing listing_;
};

}  // namespace quav
