#include "localization/localizers.h"

#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/component_types.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/texture_widget.h"
#include "localization/vyk_localization.h"

namespace quav {
namespace {

std::string textOf(const std::string& key) { return key.empty() ? "" : VykLocalization::getString(key); }

// Calls with each of that class on the object.
template <class T, class Call>
void forAll(const SceneObject& object, const Call& call) {
  for (const auto& component : object.components()) {
    if (T* found = dynamic_cast<T*>(component.get())) call(*found);
  }
}

}  // namespace

void UILocalizeVyk::describe(TypeBuilder<UILocalizeVyk>& type) {
  type.base<MTFLocalizeBase>();
  type.fields<&UILocalizeVyk::localize_, &UILocalizeVyk::key_>();
}

// What is made late in a frame is drawn before it starts, and nobody should see a key.
void UILocalizeVyk::OnCreated() {
  Label* label = object().get<Label>();
  if (!enabled() || !label || localize_ || !key_.empty() || object().getInParents<TextInput>()) return;
  ownKey_ = label->text();
  label->setText(ownText_ = textOf(ownKey_));
}

void UILocalizeVyk::Localize() {
  if (Label* label = object().get<Label>()) {
    if (!localize_ && key_.empty()) key_ = label->text() == ownText_ ? ownKey_ : label->text();
    TextInput* input = object().getInParents<TextInput>();
    if (input && input->label() == label) {
      input->setDefaultText(textOf(key_));
    } else {
      label->setText(textOf(key_));
    }
  } else if (auto* picture = object().get<SpriteWidget>()) {
    const std::string path = textOf(key_);
    picture->setSprite(path.empty() ? nullptr : engine().assets().find<Sprite>(path));
    picture->makePixelPerfect();
  }
}

void MTFLocalizeText::describe(TypeBuilder<MTFLocalizeText>& type) {
  type.base<MTFLocalizeByKey>();
  type.field("text", &MTFLocalizeText::key_);
}
void MTFLocalizeText::write(const std::string& key) {
  forAll<Label>(object(), [&](Label& label) { label.setText(textOf(key)); });
}

void MTFLocalizeFont::describe(TypeBuilder<MTFLocalizeFont>& type) {
  type.base<MTFLocalizeByKey>();
  type.field("font", &MTFLocalizeFont::key_);
}
void MTFLocalizeFont::write(const std::string& key) {
  forAll<Label>(object(), [&](Label& label) { label.setFont(Localize_Get<Font>(key)); });
}

void MTFLocalizeSprite::describe(TypeBuilder<MTFLocalizeSprite>& type) {
  type.base<MTFLocalizeByKey>();
  type.field("sprite", &MTFLocalizeSprite::key_);
}
void MTFLocalizeSprite::write(const std::string& key) {
  const auto sprite = Localize_Get<Sprite>(key);
  forAll<SpriteWidget>(object(), [&](SpriteWidget& widget) { widget.setSprite(sprite); });
  forAll<SpriteRenderer>(object(), [&](SpriteRenderer& renderer) { renderer.sprite = sprite; });
}

void MTFLocalizeTexture::describe(TypeBuilder<MTFLocalizeTexture>& type) {
  type.base<MTFLocalizeByKey>();
  type.field("texture", &MTFLocalizeTexture::key_);
}
void MTFLocalizeTexture::write(const std::string& key) {
  forAll<TextureWidget>(object(),
                        [&](TextureWidget& widget) { widget.setTexture(Localize_Get<Texture>(key)); });
}

void registerLocalizationTypes(ComponentTypes& types) {
  types.add<MTFLocalizeFont>();
  types.add<MTFLocalizeSprite>();
  types.add<MTFLocalizeText>();
  types.add<MTFLocalizeTexture>();
  types.add<UILocalizeVyk>();
}

}  // namespace quav
