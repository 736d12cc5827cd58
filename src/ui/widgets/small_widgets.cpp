#include "ui/widgets/small_widgets.h"

#include <algorithm>

#include "engine/audio/audio_clip.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/ui_root.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/font_properties.h"

namespace quav {

// --- text styles

void ApplyProperties(const FontProperties& properties, Label& label) {
  using Type = FontProperties::ColorType;
  const bool isGradient = properties.useCustom && properties.colorType == Type::Gradient;
  TextLook look = label.look();
  look.gradient = isGradient;
  if (isGradient) {
    look.gradientTop = properties.gradientColorTop;
    look.gradientBottom = properties.gradientColorBot;
  }
  if (!properties.useCustom || properties.outline) {
    look.effect = TextLook::Effect::outline;
    look.effectColor = properties.useCustom ? properties.outlineColor : Color{0, 0, 0, 1};
  }
  label.setLook(look);
  label.setColor(properties.useCustom && !isGradient ? properties.solidColor : Color());
}

// --- UIFader

void UIFader::describe(TypeBuilder<UIFader>& type) {
  type.base<Component>();
  type.fields<&UIFader::faderClicked>();
  type.operation("FadeOut", &UIFader::FadeOut);
}

void UIFader::FadeOut() {
  auto* tween = object().get<TweenAlpha>();
  if (!tween) return;
  tween->duration = 0.25;
  tween->setFactor(1);
  tween->playBackward();
}

// --- ScaleToScreenWidth

void ScaleToScreenWidth::describe(TypeBuilder<ScaleToScreenWidth>& type) {
  type.base<Component>();
  type.fields<&ScaleToScreenWidth::portionOfWidth_>();
}

void ScaleToScreenWidth::OnStarted() {
  const auto* widget = object().get<Widget>();
  const auto* root = object().getInParents<UiRoot>();
  if (!widget || !root || widget->width() <= 0) return;
  object().transform().setScale(
      Vec3(static_cast<float>(root->width()) * portionOfWidth_ / static_cast<float>(widget->width())));
}

// --- TitleRibbon

void TitleRibbon::describe(TypeBuilder<TitleRibbon>& type) {
  type.base<Component>();
  type.fields<&TitleRibbon::text_>();
}

void TitleRibbon::OnStarted() { widest_ = object().require<Widget>().width(); }

void TitleRibbon::OnLateFrame() {
  constexpr int narrowest = 250, ends = 136;
  const int wanted = static_cast<int>(text_->printedSize().x) + ends;
  const int width = std::min(std::max(wanted, narrowest), widest_);
  object().require<Widget>().setWidth(width);

  constexpr float purse = 316, purseBelow = 70, tail = 28;
  const auto* root = object().getInParents<UiRoot>();
  if (!root) return;
  const Vec3 place = root->object().transform().pointToLocal(object().transform().worldPosition());
  const float room = static_cast<float>(root->width()) / 2 - purse - place.x;
  const float half = static_cast<float>(width) / 2 - tail;
  const bool isBesidePurse = place.y > static_cast<float>(root->height()) / 2 - purseBelow;
  const Vec3 scale(isBesidePurse && room > 0 ? std::min(room / half, 1.0f) : 1.0f);
  if (scale != object().transform().scale()) object().transform().setScale(scale);
}

}  // namespace quav
