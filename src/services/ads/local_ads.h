#pragma once

#include <string>

namespace quav {

class AdNetworkManager;
class SpriteWidget;

// Where no ad network can be asked, the content has what there is to see: the game's own news, and a pause in
// place of a film. `content/ads/placements.json` lists it.
void offerLocalAds(AdNetworkManager& service);

// The picture of an advertisement or of news: a file on this device, or one of the content. Without one that
// can be read the widget stays as it is.
void showAdPicture(SpriteWidget& widget, const std::string& path);

}  // namespace quav
