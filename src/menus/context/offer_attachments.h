#pragma once

#include "menus/context/button_attachments.h"

namespace quav {

class ZodiacStarChartMenuScript;

// What the buttons of the context bar tell about upgrades, the star chart and costumes.

// Whether the structure can grow. One at its highest level has a label that says so, and its button is off;
// one that has no way to another level has no button.
class UpgradeButtonAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<UpgradeButtonAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 private:
  Ref<Label> label_;
};

// What an upgrade costs while there is an offer, and what it would cost without.
class SaleAttachment final : public PriceAttachment {
 public:
  static void describe(TypeBuilder<SaleAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 private:
  Ref<Label> regularLabel_;
};

// What the next throw on the star chart costs, or that it is free.
class SpinPriceAttachment final : public PriceAttachment {
 public:
  static void describe(TypeBuilder<SpinPriceAttachment>& type) { type.base<PriceAttachment>(); }
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 private:
  void Refresh();

  Ref<ContextBarButtonScript> button_;
  Ref<ZodiacStarChartMenuScript> zodiacMenu_;
};

// What the one prize of the player's star chart costs in the shop. Others cannot be bought.
class ZodiacBuyAttachment final : public PriceAttachment {
 public:
  static void describe(TypeBuilder<ZodiacBuyAttachment>& type) { type.base<PriceAttachment>(); }
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 private:
  void refresh();  // for each new board

  Ref<ContextBarScript> contextBar_;
  Ref<ContextBarButtonScript> button_;
};

// The player has what it takes for the monster's costume.
class CostumeAvailableAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<CostumeAvailableAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 private:
  Ref<SpriteWidget> costumeSprite_;
};

// Nothing to be seen. Only what stands on an island can be put away.
class EntityStoreAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<EntityStoreAttachment>& type) { type.base<ContextButtonAttachment>(); }
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;
};

// Nor this. The castle and its like stay where they are.
class EntityMoveAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<EntityMoveAttachment>& type) { type.base<ContextButtonAttachment>(); }
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;
};

}  // namespace quav
