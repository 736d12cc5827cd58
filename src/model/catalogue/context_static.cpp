#include "model/catalogue/context_static.h"

#include <algorithm>

#include "engine/audio/audio_clip.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"

namespace quav {

void ContextButtonStatic::describe(TypeBuilder<ContextButtonStatic>& type) {
  type.base<Asset>();
  type.field("Label", &ContextButtonStatic::Label);
  type.field("Icon", &ContextButtonStatic::Icon);
  type.field("LuaFunction", &ContextButtonStatic::LuaFunction);
  type.field("Attachments", &ContextButtonStatic::Attachments);
  type.field("SoundOnClick", &ContextButtonStatic::SoundOnClick);
}

void ContextStatic::describe(TypeBuilder<ContextStatic>& type) {
  type.base<Asset>();
  type.field("Name", &ContextStatic::Name);
  type.field("RequiresSelection", &ContextStatic::RequiresSelection);
  type.field("VisibleButtons", &ContextStatic::VisibleButtons);
  type.field("HiddenButtons", &ContextStatic::HiddenButtons);
  type.field("DevelopmentOnlyButtons", &ContextStatic::DevelopmentOnlyButtons);
}

bool ContextStatic::ContainsButton(std::string_view buttonName) const {
  const auto among = [=](const Buttons& buttons) {
    return std::ranges::any_of(buttons, [=](const auto& button) { return button->name() == buttonName; });
  };
  return among(VisibleButtons) || among(HiddenButtons);
}

}  // namespace quav
