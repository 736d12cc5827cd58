#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/platform/service_desk.h"

namespace quav {

// Shows advertisements and news where there are some: here only those that somebody offers, for no ad network
// is asked.
// What happens is told to the receiver, a scene object, by calling operations on it by name with one text,
// whose fields stand between "&":
//
//   mediationSucceeded, mediationFailed
//   adDidLoad, adWillShow, adDidShow, adDidDismiss     placement & network
//   adDidFailLoad, adDidFailShow                       placement & network & why
//   adWasClicked                                       placement & network & why & data
//   adRewarded                                         placement
//   sendReport                                         event & key & data
//   newsFlashJsonDataDownloaded, newsFlashImageDataDownloaded, imageDataDownloadComplete    placement
//   newsFlashJsonDataFailed, newsFlashImageDataFailed  placement & why
class Ads {
 public:
  enum class End { rewarded, dismissed, failed };
  struct Placement {
    std::map<std::string, std::string> parameters{};
    std::string nativeAds = R"({"ad_list":[]})";  // what the game draws itself, as JSON
    double seconds = 0;                           // how long it shows
    double pause = 0;                             // and how long it is gone afterwards
  };

  explicit Ads(ServiceDesk& desk) : desk_(desk) {}

  void setReceiver(std::string objectName) { receiver_ = std::move(objectName); }
  void setUserAge(int years);
  void setTrackingConsent(bool consent);
  void setPrices(std::map<std::string, std::string> pricesByProduct);
  const std::map<std::string, std::string>& prices() const { return prices_; }
  // Asks which placements there are for this player.
  void requestMediation(const std::string& userId, const std::string& parameters, bool forgetOld);

  bool has(const std::string& placement) const {
    return placements_.contains(placement) && !resting_.contains(placement);
  }
  bool isLoaded(const std::string& placement) const { return loaded_.contains(placement); }
  std::string parameter(const std::string& placement, const std::string& name) const;
  void load(const std::string& placement, const std::string& parameters = "");
  void show(const std::string& placement, const std::string& parameters = "", bool onlyWhenLoaded = false);

  void loadNews(const std::string& placement, const std::string& parameters = "");
  void showNews(const std::string& placement, int id);
  std::function<void(const std::string& placement, int id)> newsPage;  // what there is to see then

  // Empty when there is no such placement.
  std::string nativeAds(const std::string& placement) const;
  void reportImpression(const std::string& placement, int id);
  void reportClick(const std::string& placement, int id);

  double secondsOf(const std::string& placement) const;  // one showing

  // What there is. For tests also how the next showing ends, whether the next request for mediation or
  // loading succeeds, and what else may be told.
  void offer(const std::string& placement, Placement how) { placements_[placement] = std::move(how); }
  Script<End> showings;
  Script<bool> loads;
  void tell(const std::string& message, const std::vector<std::string_view>& fields, Delivery delivery = {});

 private:
  void play(const std::string& placement, std::string_view network, double seconds, bool isRewarded,
            Delivery delivery);

  ServiceDesk& desk_;
  std::string receiver_;
  std::map<std::string, Placement> placements_;
  std::set<std::string> loaded_, resting_;
  std::map<std::string, std::string> prices_;
};

}  // namespace quav
