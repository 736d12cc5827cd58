#include "menus/context/context_bar_button_script.h"

#include "base/text.h"
#include "engine/audio/audio_clip.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "menus/context/context_bar_script.h"

namespace quav {

void ContextButtonAttachment::placeInCorner(const ContextBarButtonScript& button) {
  const Vec2 size(button.object().require<Widget>().size());
  object().transform().setPosition({-size.x / 2, size.y / 2, 0});
}

void ContextBarButtonScript::describe(TypeBuilder<ContextBarButtonScript>& type) {
  type.base<Component>();
  type.needs<&ContextBarButtonScript::label_, &ContextBarButtonScript::icon_>();
  type.operation("OnClick", &ContextBarButtonScript::OnClick);
}

void ContextBarButtonScript::Init(ContextBarScript& bar,
                                  std::shared_ptr<const ContextButtonStatic> definition, bool showLabel) {
  bar_ = bar;
  buttonStatic_ = std::move(definition);
  object().setName(buttonStatic_->name());
  label_->object().setActive(showLabel);
  setLooks(buttonStatic_->Label, buttonStatic_->Icon);
  for (const auto& attachment : buttonStatic_->Attachments) {
    SceneObject& made = attachment->copy(scene(), &object());
    if (auto* script = made.get<ContextButtonAttachment>()) {
      attachments_.emplace_back(script);
      script->Init(bar, *this);
    } else {
      made.destroy();
    }
  }
}

void ContextBarButtonScript::OnDestroyed() {
  for (const auto& attachment : attachments_) {
    if (attachment) attachment->object().destroy();
  }
}

void ContextBarButtonScript::setLooks(const std::string& labelKey, const std::shared_ptr<Sprite>& icon) {
  label_->setText(toUpper(VykLocalization::getString(labelKey)));
  icon_->setSprite(icon);
}

void ContextBarButtonScript::SetEnabled(bool enabled) {
  isEnabled_ = enabled;
  refresh();
}

void ContextBarButtonScript::setLocked(bool locked) {
  isLocked_ = locked;
  refresh();
}

void ContextBarButtonScript::refresh() {
  const bool isUsable = isEnabled_ && !isLocked_;
  object().require<Button>().setUsable(isUsable);
  icon_->setColor(isUsable ? Color() : Color{0.5f, 0.5f, 0.5f, 1});
}

void ContextBarButtonScript::OnClick() {
  if (!isEnabled_ || isLocked_ || !bar_) return;
  const auto button = buttonStatic_;  // the press may bring other buttons
  bar_->ButtonPressed(*button);
  AudioManager::PlaySound(button->SoundOnClick, AudioManager::SoundContext::ANY);
}

}  // namespace quav
