#pragma once

#include "base/event.h"
#include "engine/math.h"
#include "engine/ui/pointer_listener.h"
#include "menus/market/market_tile.h"

namespace quav {

struct PaperListing;

// An offer that can be chosen. It is darker then, behind what can be done about it.
class MarketItemScript final : public MarketTile, public PointerListener {
 public:
  static void describe(TypeBuilder<MarketItemScript>& type);

  void Init(const PaperListing& offer);
  void Select() { SetSelected(true); }
  void Deselect() { SetSelected(false); }
  void SetSelected(bool selected);

  Event<MarketItemScript&> ElementSelected;

  void Buy() { BuyPressed(); }
  void Visit() { VisitPressed(); }
  Event<> BuyPressed, VisitPressed;

  void OnPressed(const PointerEvent&) override;
  void OnReleased(const PointerEvent&) override;
  void OnClicked(const PointerEvent&) override;

 private:
  static constexpr float SELECTION_COLOR_DELTA = 0.5f;

  void Tint(float delta);  // all but the buttons

  bool selected_ = false, pressed_ = false;
  Ref<Label> sellerNameLabel_, buyCost_;
  Ref<SceneObject> visitButton_;
};

}  // namespace quav
