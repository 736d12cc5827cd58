#include "menus/market/newspaper_entry_native_ad.h"

#include <charconv>

#include "base/log.h"
#include "base/text.h"
#include "engine/assets/files.h"
#include "engine/graphics/texture.h"
#include "engine/platform/ads.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/texture_widget.h"
#include "foundation/settings/project_settings.h"
#include "services/ads/ad_network_manager.h"

namespace quav {
namespace {

std::string adChoicesAddress() { return ProjectSettings::GlobalSettings().getSetting("Ads.choicesUrl", ""); }

}  // namespace

void NewspaperEntryNativeAd::describe(TypeBuilder<NewspaperEntryNativeAd>& type) {
  using Entry = NewspaperEntryNativeAd;
  type.base<Component>();
  type.needs<&Entry::itemSprite_, &Entry::itemName_, &Entry::itemDescription_, &Entry::callToActionLabel_,
             &Entry::sponsoredButton_>();
  type.operation("SponsoredClick", &Entry::SponsoredClick);
}

void NewspaperEntryNativeAd::Init(const NativeAd& ad) {
  nativeAd_ = ad;
  itemName_->setText(DecodeHtmlChars(ad.title));
  itemDescription_->setText(DecodeHtmlChars(ad.description));
  callToActionLabel_->setText(DecodeHtmlChars(ad.action));
  sponsoredButton_->setActive(!adChoicesAddress().empty());
  showPicture();
}

void NewspaperEntryNativeAd::showPicture() {
  const std::string& path =
      nativeAd_.mainImagePath.empty() ? nativeAd_.iconImagePath : nativeAd_.mainImagePath;
  if (path.empty()) return;
  try {
    itemSprite_->setTexture(Texture::decode(readFile(path)));
  } catch (const Error& error) {
    Log::warning("An advertisement has no picture: {}", error.what());
  }
}

void NewspaperEntryNativeAd::OnClicked(const PointerEvent&) {
  AdNetworkManager::ads().reportClick(nativeAd_.placementName, nativeAd_.id);
}

void NewspaperEntryNativeAd::SponsoredClick() { engine().platform().links().open(adChoicesAddress()); }

std::string DecodeHtmlChars(std::string_view text) {
  constexpr std::string_view mark = "&#x";
  std::string decoded;
  while (true) {
    const std::size_t at = text.find(mark);
    decoded += text.substr(0, at);
    if (at == text.npos) return decoded;
    text.remove_prefix(at + mark.size());
    std::uint16_t unit = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), unit, 16);
    if (error != std::errc() || end == text.data() + text.size() || *end != ';') continue;
    appendUnit(decoded, unit);
    text.remove_prefix(static_cast<std::size_t>(end - text.data()) + 1);
  }
}

}  // namespace quav
