#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "client/local/native_ad.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "ui/core/menu_script.h"

namespace quav {

class MarketTile;
class NewsPaper;
class PagedList;
struct PaperListing;
class Template;

// What others offer, page by page. The player buys it here or goes to the seller's stall.
class NewspaperMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<NewspaperMenuScript>& type);
  void Init() override;

 protected:
  void Pop() override;

 private:
  Routine<> UpdateNewspaper();
  Routine<> loadAds();
  std::vector<NativeAd> nativeAds() const;
  Routine<> populate();
  void ShowConfirmation(MarketTile& tile, PaperListing& offer);

  std::shared_ptr<Template> newspaperPageTemplate_, newspaperEntryTemplate_, nativeAdTemplate_;
  Ref<PagedList> pages_;
  Ref<SceneObject> loadingWidget_, newspaperUnavailableMessage_;

  std::shared_ptr<NewsPaper> newspaper_;
  bool adsLoaded_ = false;
};

}  // namespace quav
