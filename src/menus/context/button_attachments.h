#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"
#include "menus/context/context_bar_button_script.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class Label;
class Slider;
class Sprite;
class SpriteWidget;
class UIGameEntity;

// What the buttons of the context bar tell about what is selected. Where there is nothing to tell they hide
// themselves.

// --- in the corner: an amount with its picture

class PriceAttachment : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<PriceAttachment>& type);

 protected:
  void show(const ContextBarButtonScript& button, const InventoryEntityPtr& price);

  Ref<SpriteWidget> currencySprite_;
  Ref<Label> currencyLabel_;
};

// What selling it brings. What cannot be sold has no such button.
class SellPriceAttachment final : public PriceAttachment {
 public:
  static void describe(TypeBuilder<SellPriceAttachment>& type) { type.base<PriceAttachment>(); }
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;
};

// What it takes to clear an obstacle away.
class RemovalPriceAttachment final : public PriceAttachment {
 public:
  static void describe(TypeBuilder<RemovalPriceAttachment>& type) { type.base<PriceAttachment>(); }
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;
};

// --- in the corner: a number

// The coins that the monster has made. Without any its button is off.
class CollectCoinAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<CollectCoinAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;
  void OnFrame() override;

 private:
  std::int32_t monsterId_ = 0;
  Ref<ContextBarButtonScript> button_;
  Ref<Label> currencyLabel_;
};

// How many new things can be had for this island.
class NewItemsAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<NewItemsAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 private:
  void Refresh();
  Ref<Label> countLabel_;
};

// --- in the corner: what the player thinks of the island, which can be said once

class RateIslandAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<RateIslandAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

  // For buttons of the template. The island gets a vote either way.
  void Like() { rate(likeSprite_); }
  void Dislike() { rate(dislikeSprite_); }

 private:
  void UpdateButtonState();
  void rate(const std::shared_ptr<Sprite>& rating);
  void showRating(const std::shared_ptr<Sprite>& rating);  // it falls into its place

  Ref<ContextBarButtonScript> button_;
  Ref<SpriteWidget> ratedIcon_;
  std::shared_ptr<Sprite> likeSprite_, dislikeSprite_;
};

// --- making a switch of the button, which says what the next press does

class ToggleAttachment : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<ToggleAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 protected:
  virtual bool isOn() const = 0;  // of what is selected

 private:
  void UpdateState();

  Ref<ContextBarButtonScript> button_;
  std::string labelWhenOn_;  // a localization key
  std::shared_ptr<Sprite> iconWhenOn_;
};

class ToggleMuteAttachment final : public ToggleAttachment {
 public:
  static void describe(TypeBuilder<ToggleMuteAttachment>& type) { type.base<ToggleAttachment>(); }

 protected:
  bool isOn() const override;
};

class ToggleFavoriteFriendAttachment final : public ToggleAttachment {
 public:
  static void describe(TypeBuilder<ToggleFavoriteFriendAttachment>& type) { type.base<ToggleAttachment>(); }

 protected:
  bool isOn() const override;
};

// --- what a press brings out, above the bar. So does the next one send it away, whichever button it is on

class PopOutAttachment : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<PopOutAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;

 protected:
  virtual void SetVisible(bool visible);
  bool isVisible() const { return isVisible_; }

 private:
  static constexpr float hiddenScale = 0.8f;

  Vec3 place_{-180, 125, 0};  // from the lower right corner
  bool isVisible_ = false;    // or about to be
};

// Above the bar too, for as long as its button is off: what the player can do about that.
class AdviceAttachment final : public ContextButtonAttachment {
 public:
  static void describe(TypeBuilder<AdviceAttachment>& type) { type.base<ContextButtonAttachment>(); }
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;
  void OnFrame() override;

 private:
  Ref<ContextBarButtonScript> button_;
};

class VolumeAttachment final : public PopOutAttachment {
 public:
  static void describe(TypeBuilder<VolumeAttachment>& type);
  void Init(ContextBarScript& contextBar, ContextBarButtonScript& button) override;
  void OnDestroyed() override;

 protected:
  void SetVisible(bool visible) override;

 private:
  Ref<UIGameEntity> view_;
  Ref<Slider> slider_;
};

}  // namespace quav
