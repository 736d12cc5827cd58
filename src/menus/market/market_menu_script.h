#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_structure_script.h"

namespace quav {

class MarketItemScript;
class NewsPaper;
class PagedList;
struct PaperListing;
class Template;

// Who sells what the player lacks, page by page. The chosen offer is bought at once, or leads to its seller.
class MarketMenuScript final : public MenuStructureScript {
 public:
  static constexpr std::size_t ITEMS_PER_PAGE = 8;

  static void describe(TypeBuilder<MarketMenuScript>& type);
  void Init() override;

  std::vector<std::int32_t> soughtItems;  // to be set before; everything when there are none

 protected:
  void Pop() override;

 private:
  Routine<> show();
  std::vector<PaperListing*> offers() const;  // the best first
  Routine<> Populate(std::vector<PaperListing*> offers);
  void buy(MarketItemScript& item, PaperListing& offer);

  void OnElementSelected(MarketItemScript& element);
  void ScreenDragged();

  std::shared_ptr<Template> marketPageTemplate_, marketItemTemplate_;
  Ref<PagedList> pages_;
  Ref<SceneObject> loadingWidget_, nothing_;

  std::shared_ptr<NewsPaper> newspaper_;
  Ref<MarketItemScript> selectedItem_;
};

}  // namespace quav
