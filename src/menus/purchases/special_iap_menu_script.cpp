#include "menus/purchases/special_iap_menu_script.h"

#include "base/containers.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "foundation/util/utils.h"
#include "menus/purchases/buying_products.h"
#include "menus/purchases/special_iap_widget.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/ports/interface_port.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

// What the offer is about. One that names several products holds for the first.
const PurchasableItem* productOf(const Offer& offer) {
  if (offer.validStrings && !offer.validStrings->empty()) {
    const std::string& first = offer.validStrings->front();
    if (offer.validStrings->size() > 1) {
      Log::info(
          "SpecialIAPMenuScript: Too many valid IAP ids for offer {}, defaulting to the first listed id -- "
          "{}",
          offer.name(), first);
    }
    return StoreCatalogConfiguration::Instance().getItemById(first);
  }
  Log::error("SpecialIAPMenuScript: No valid IAP ids for offer {}", offer.name());
  return nullptr;
}

}  // namespace

void SpecialIAPMenuScript::describe(TypeBuilder<SpecialIAPMenuScript>& type) {
  type.base<IAPMenu>();
  type.fields<&SpecialIAPMenuScript::specialIAPEntryTallTemplate_,
              &SpecialIAPMenuScript::specialIAPEntryWideTemplate_,
              &SpecialIAPMenuScript::specialIAPOrDividerTemplate_>();
  type.needs<&SpecialIAPMenuScript::grid_, &SpecialIAPMenuScript::timerLabel_>();
}

void SpecialIAPMenuScript::open(const std::vector<const Offer*>& offers) {
  if (offers.empty()) return;
  const auto manager = UIManager::Instance();
  manager->PopAll();
  auto* menu = manager->PushMenu<SpecialIAPMenuScript>("menu_special_iap", manager->frontPopupRoot.get());
  if (!menu) return;
  menu->Init();
  menu->DisplayOffers(offers);
}

void SpecialIAPMenuScript::DisplayOffers(const std::vector<const Offer*>& offers) {
  grid_->clear();
  products_.clear();
  expiresAt_ = {};
  bool isEndless = false;
  const auto& card = offers.size() == 1 ? specialIAPEntryWideTemplate_ : specialIAPEntryTallTemplate_;
  for (const Offer* offer : offers) {
    const PurchasableItem* item = productOf(*offer);
    if (!item) continue;
    if (!products_.empty()) specialIAPOrDividerTemplate_->copy(scene(), &grid_->object());
    auto& widget = card->copy(scene(), &grid_->object()).require<SpecialIAPWidget>();
    widget.Init(*item, *offer);
    widget.PurchaseItem.subscribe(this,
                                  [this, item, offer] { buying_ = startRoutine(buyForMoney(*item, offer)); });
    products_.push_back(item->Id);
    const ServerTime end = offer->PersonalValidTime().end;
    isEndless |= !end.isValid();
    if (end.isAfter(expiresAt_)) expiresAt_ = end;
  }
  if (isEndless) expiresAt_ = {};
  grid_->reposition();
}

void SpecialIAPMenuScript::OnFrame() {
  timerLabel_->object().setActive(expiresAt_.isValid());
  if (!expiresAt_.isValid()) return;
  const std::int64_t left = GameServerState::Instance().getTime().elapsedSeconds(expiresAt_);
  if (left <= 0 && !buying_.running() && !isTelling()) return CloseMenu();
  timerLabel_->setText(Utils::FormatTimePXNFormat(left));
}

void SpecialIAPMenuScript::onPurchaseVerified(const std::string& productId) {
  if (!contains(products_, productId)) return;
  CloseMenu();
  InterfacePort::current().DisplayNotification("LABEL_BUNDLE_PACK_PURCHASE_VERIFIED");
}

}  // namespace quav
