#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "model/player/server_time.h"

namespace quav {

class Label;
class Offer;
class ServerCommand;
class Sprite;
class SpriteWidget;

// Announces the sales that run for the player, one after the other. A tap leads to where they are to be had.
class HUDSaleSticker final : public Component {
 public:
  // What it can announce. The first kind that fits an offer shows it.
  struct Kind {
    enum class Store { none, shop, currencies, starterPacks, bundlePacks };

    static void describe(TypeBuilder<Kind>& type);
    bool fits(const Offer& offer) const;

    std::vector<std::int32_t> validOffers;  // by id, or
    std::vector<std::string> validStrings;  // by a part of what can be bought with it
    std::string label;                      // a key, with {PERCENT}
    std::shared_ptr<Sprite> picture;
    Store store = Store::none;
  };

  static void describe(TypeBuilder<HUDSaleSticker>& type);

  void OnClick();
  bool allowTouch = true;

  // Those of a list that may be shown now. Several that one token pays for are shown as one.
  static std::vector<const Offer*> DetermineOffersToToast(const std::vector<const Offer*>& offers);

  void OnStarted() override;
  void OnFrame() override;
  void OnAppFocused(bool focused) override;

 private:
  void QueueToastableOffers();  // begins anew
  void queueThose(int showOption);
  void enqueue(const Offer& offer);
  void DisplayQueuedOffer();
  void DisplayOffer(const Offer& offer);
  void HideOffer();
  void OnCommandExecuted(const ServerCommand& command);

  std::vector<Kind> kinds_;
  Ref<Label> titleLabel_, timerLabel_;
  Ref<SpriteWidget> picture_;

  std::deque<const Offer*> toastQueue_;  // offers live for as long as the process
  const Offer* displayedOffer_ = nullptr;
  const Kind* kind_ = nullptr;  // of the one that is shown
  ServerTime hideAt_;
};
constexpr auto enumNames(HUDSaleSticker::Kind::Store) {
  return std::array{"none", "shop", "currencies", "starterPacks", "bundlePacks"};
}

// A star beside a counter while its currency is on sale.
class CurrencySaleBanner final : public Component {
 public:
  static void describe(TypeBuilder<CurrencySaleBanner>& type);
  void OnStarted() override;
  void OnFrame() override;
  void OnDeactivated() override;

 private:
  void UpdateBanner();

  bool isForDiamonds_ = false;
  Ref<SceneObject> content_;
  double nextUpdate_ = 0;  // when
};

}  // namespace quav
