#pragma once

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
  void SetStatus(const std::string& text);                          // in place of the price

  MarketListing listing;
  Ref<SpriteWidget> itemSprite;

 protected:
  Ref<Label> itemName_;

 private:
  Ref<Label> itemQuantity_, itemCost_, statusLabel_;
  Ref<SceneObject> price_;
};

}  // namespace quav
