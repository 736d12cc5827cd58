#include "model/catalogue/context_static.h"

#include <algorithm>

#include "engine/audio/audio_clip.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"

namespace quav {

void ContextButtonStatic::describe(TypeBuilder<ContextButtonStatic>& type) {
  type.base<Asset>();
  type.fields<&ContextButtonStatic::Label, &ContextButtonStatic::Icon, &ContextButtonStatic::LuaFunction,
              &ContextButtonStatic::Attachments, &ContextButtonStatic::SoundOnClick>();
}

void ContextStatic::describe(TypeBuilder<ContextStatic>& type) {
  type.base<Asset>();
  type.fields<&ContextStatic::Name, &ContextStatic::RequiresSelection, &ContextStatic::VisibleButtons,
              &ContextStatic::HiddenButtons, &ContextStatic::DevelopmentOnlyButtons>();
}

bool ContextStatic::ContainsButton(std::string_view buttonName) const {
  const auto among = [=](const Buttons& buttons) {
    return std::ranges::any_of(buttons, [=](const auto& button) { return button->name() == buttonName; });
  };
  return among(VisibleButtons) || among(HiddenButtons);
}

}  // namespace quav
