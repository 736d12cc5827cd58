#pragma once

#include <vector>

#include "model/rules/market/player_market.h"
#include "ui/entries/entity_static_representation.h"

namespace quav {

class Label;
class SpriteWidget;

// So many of an item, and what they cost together.
class MarketTile : public EntityStaticRepresentation {
 public:
  static void describe(TypeBuilder<MarketTile>& type);

  void Show(const MarketListing& offered, bool countsOne = false);  // one without an item shows nothing
  void SetSold();                                                   // as the drape over it says

  MarketListing listing;
  Ref<SpriteWidget> itemSprite;

 protected:
  Ref<Label> itemName_, itemQuantity_;
  Ref<SceneObject> price_;

 private:
  Ref<Label> itemCost_;
  Ref<SceneObject> soldDrape_;
  std::vector<Ref<SceneObject>> hideWhenSold_;
};

}  // namespace quav
