#pragma once

#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "menus/purchases/iap_menu.h"
#include "model/player/server_time.h"

namespace quav {

class Layout;
class Offer;
class Template;

// Sells packs for real money: one card for each offer, and how long the last of them lasts.
class SpecialIAPMenuScript final : public IAPMenu {
 public:
  static void describe(TypeBuilder<SpecialIAPMenuScript>& type);

  // In place of all other menus. Without any offer nothing happens.
  static void open(const std::vector<const Offer*>& offers);
  void DisplayOffers(const std::vector<const Offer*>& offers);

  void OnFrame() override;

 protected:
  void onPurchaseVerified(const std::string& productId) override;

 private:
  std::shared_ptr<Template> specialIAPEntryTallTemplate_, specialIAPEntryWideTemplate_,
      specialIAPOrDividerTemplate_;
  Ref<Layout> grid_;
  Ref<Label> timerLabel_;
  std::vector<std::string> products_;
  RoutineHandle buying_;  // until the player has decided
  ServerTime expiresAt_;  // not valid when some offer has no end
};

}  // namespace quav
