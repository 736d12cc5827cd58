#include "menus/market/market_menu_script.h"

#include <algorithm>

#include "base/containers.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "menus/market/market_buy_confirmation_script.h"
#include "menus/market/market_item_script.h"
#include "menus/market/market_roads.h"
#include "model/rules/market/news_paper.h"
#include "ui/choosing/paged_list.h"
#include "ui/core/hud_port.h"

namespace quav {

void MarketMenuScript::describe(TypeBuilder<MarketMenuScript>& type) {
  using Menu = MarketMenuScript;
  type.base<MenuStructureScript>();
  type.needs<&Menu::pages_, &Menu::loadingWidget_, &Menu::nothing_, &Menu::marketPageTemplate_,
             &Menu::marketItemTemplate_>();
}

void MarketMenuScript::Init() {
  MenuStructureScript::Init();
  HudPort::current().Disable();
  nothing_->setActive(false);
  pages_->object().getInChildren<ScrollView>()->dragStarted.subscribe(this, &MarketMenuScript::ScreenDragged);
  startRoutine(show());
}

void MarketMenuScript::Pop() {
  MenuStructureScript::Pop();
  HudPort::current().Enable();
}

// --- the offers

Routine<> MarketMenuScript::show() {
  loadingWidget_->setActive(true);
  newspaper_ = co_await latestPaper();
  const std::vector<PaperListing*> shown = offers();
  nothing_->setActive(shown.empty());
  co_await Populate(shown);
  loadingWidget_->setActive(false);
}

std::vector<PaperListing*> MarketMenuScript::offers() const {
  if (!newspaper_) return {};
  std::vector<PaperListing*> found = offersTo(*newspaper_);
  std::erase_if(found, [this](const PaperListing* offer) {
    const bool isSought = soughtItems.empty() || contains(soughtItems, offer->listing.itemId);
    return !isSought || offer->status == ListingStatus::SOLD;
  });
  std::ranges::stable_sort(found, {}, [](const PaperListing* offer) {
    return static_cast<double>(offer->listing.price) / std::max(offer->listing.count, 1);
  });
  return found;
}

Routine<> MarketMenuScript::Populate(std::vector<PaperListing*> offers) {
  WorkBudget budget;
  Layout* page = nullptr;
  for (std::size_t i = 0; i < offers.size(); ++i) {
    if (i % ITEMS_PER_PAGE == 0) page = pages_->add(*marketPageTemplate_).getInChildren<Layout>();
    PaperListing& offer = *offers[i];
    auto& item = marketItemTemplate_->copy(scene(), &page->object()).require<MarketItemScript>();
    item.Init(offer);
    item.ElementSelected.subscribe(this, &MarketMenuScript::OnElementSelected);
    item.BuyPressed.subscribe(this, [this, &item, &offer] { buy(item, offer); });
    item.VisitPressed.subscribe(this, [this, &offer] {
      if (!isClosing()) visitSeller(*this, offer, soughtItems);
    });
    page->reposition();
    co_await budget;
  }
}

// Choosing it was the question.
void MarketMenuScript::buy(MarketItemScript& item, PaperListing& offer) {
  auto* popup = isClosing() ? nullptr : MarketBuyConfirmationScript::Push();
  if (!popup) return;
  popup->Gone.subscribe(&item, [&item, &offer, paper = newspaper_](bool) {
    offer.status = ListingStatus::SOLD;
    item.Deselect();
    item.SetSold();
    item.object().require<Collider>().setEnabled(false);
  });
  popup->Init(offer);
  popup->BuyItem();
}

// --- the chosen one

void MarketMenuScript::OnElementSelected(MarketItemScript& element) {
  if (selectedItem_.get() == &element) return;
  if (selectedItem_) selectedItem_->Deselect();
  selectedItem_ = element;
}

void MarketMenuScript::ScreenDragged() {
  if (selectedItem_) selectedItem_->Deselect();
}

}  // namespace quav
