#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class DraggableToGrid;
class EntityStatic;
class GameEntitySaleTag;
class Label;
class Layout;
class ShopPrice;
class Template;
struct GameEntityBuy;
struct ShopItem;

// A monster, structure or decoration in the shop: what it costs, or why it cannot be had. Its picture can be
// dragged onto the island. Rows are used again for whatever comes into sight.
class BladeEntryGameEntity final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<BladeEntryGameEntity>& type);

  // Buys it for an island, with the best offer.
  static std::shared_ptr<GameEntityBuy> GenerateCommand(const EntityStatic& entry, std::int32_t islandId);

  void Init(const ShopItem& item, int owned);
  const EntityStatic* entityStatic = nullptr;
  Ref<DraggableToGrid> objectSprite;

  bool showInfo = true;         // a tap opens the details
  void SetLocked(bool locked);  // grey, and not to be dragged
  Event<const EntityStatic&> Selected;
  Event<> OfferEnded;

  void OnCostumePressed();  // leads to where the costume is made

  void OnCreated() override;
  void OnClicked(const PointerEvent&) override { select(); }

 private:
  void select();
  void showMonster(const ShopItem& item, int owned);
  void explainLimit();  // of a structure

  Ref<ShopPrice> price_;
  Ref<Label> itemName_, itemCount_;
  Ref<Label> lockedName_;  // while the other one says from which level on
  Ref<SceneObject> countContainer_, newItemNotification_;
  Ref<GameEntitySaleTag> saleTag_, costumeTag_;
  Ref<Layout> geneGrid_;
  std::shared_ptr<Template> geneTemplate_;
  bool isLocked_ = false;
};

}  // namespace quav
