#pragma once

#include <string>
#include <string_view>

#include "client/local/native_ad.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Label;
class TextureWidget;

// An advertisement between the offers of the newspaper.
class NewspaperEntryNativeAd final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<NewspaperEntryNativeAd>& type);

  void Init(const NativeAd& ad);
  void SponsoredClick();  // why the player sees it
  void OnClicked(const PointerEvent&) override;

 private:
  void showPicture();

  NativeAd nativeAd_;
  Ref<TextureWidget> itemSprite_;
  Ref<Label> itemName_, itemDescription_, callToActionLabel_;
  Ref<SceneObject> sponsoredButton_;
};

// The texts of ads write other letters as "&#xE9;".
std::string DecodeHtmlChars(std::string_view text);

}  // namespace quav
