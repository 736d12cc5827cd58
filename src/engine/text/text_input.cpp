#include "engine/text/text_input.h"

#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/characters.h"
#include "engine/text/label.h"
#include "engine/ui/pointer.h"

namespace quav {
namespace {

int countCharacters(const std::string& text) {
  return static_cast<int>(characterStarts(toUtf16(text)).size()) - 1;
}

// Whole characters from the start, none of them a line break or another control character.
std::u16string cut(std::u16string text, int limit) {
  std::erase_if(text, [](char16_t unit) { return unit < u' ' || unit == 0x7f; });
  const auto most = static_cast<std::size_t>(std::max(limit, 0));
  if (text.size() <= most) return text;
  const auto starts = characterStarts(text);
  text.resize(static_cast<std::size_t>(*std::prev(std::ranges::upper_bound(starts, static_cast<int>(most)))));
  return text;
}

constexpr int unlimited = 1 << 20;

}  // namespace

void TextInput::describe(TypeBuilder<TextInput>& type) {
  type.base<Component>();
  type.field("value", &TextInput::value, &TextInput::setValue);
  type.field("defaultText", &TextInput::defaultText, &TextInput::setDefaultText);
  type.field("characterLimit", &TextInput::characterLimit, &TextInput::setCharacterLimit);
  type.fields<&TextInput::label_, &TextInput::changed, &TextInput::submitted, &TextInput::written>();
  type.operation("Focus", &TextInput::focus);
  type.operation("DropFocus", &TextInput::dropFocus);
  type.operation("Submit", &TextInput::submit);
}

void TextInput::setValue(std::string value) {
  value = fromUtf16(cut(toUtf16(value), characterLimit_ > 0 ? characterLimit_ : unlimited));
  if (value == value_) return;
  value_ = std::move(value);
  caret_ = countCharacters(value_);
  show();
  changed(value_);
}

void TextInput::setDefaultText(std::string text) {
  defaultText_ = std::move(text);
  show();
}

void TextInput::setCharacterLimit(int limit) {
  characterLimit_ = limit;
  setValue(value_);
}

void TextInput::setLabel(Ref<Label> label) {
  label_ = label;
  show();
}

void TextInput::focus() {
  if (isActive()) engine().pointer().setFocused(&object());
}

void TextInput::dropFocus() {
  if (focused_) engine().pointer().setFocused(nullptr);
}

void TextInput::OnFocused(bool focused) {
  focused_ = focused;
  caret_ = countCharacters(value_);
  engine().input().setTextWanted(focused);
  show();
  if (!focused && isActive()) written(value_);
}

void TextInput::submit() {
  dropFocus();
  submitted(value_);
}

void TextInput::OnDeactivated() {
  dropFocus();
  if (focused_) OnFocused(false);  // the pointer tells nobody who is hidden
}

void TextInput::OnFrame() {
  if (focused_) show();  // the caret blinks
}

void TextInput::OnTyped(const InputEvent& event) {
  if (!focused_) return;
  if (event.kind == InputEvent::Kind::text) return type(event.text);
  switch (event.key) {
    case Key::enter:
      return submit();
    case Key::back:
      return dropFocus();
    case Key::backspace:
      return erase(caret_ - 1);
    case Key::remove:
      return erase(caret_);
    case Key::left:
      caret_ = std::max(caret_ - 1, 0);
      break;
    case Key::right:
      caret_ = std::min(caret_ + 1, countCharacters(value_));
      break;
    case Key::home:
      caret_ = 0;
      break;
    case Key::end:
      caret_ = countCharacters(value_);
      break;
    default:
      break;
  }
}

void TextInput::type(const std::string& text) {
  const std::u16string units = toUtf16(value_);
  const int at = characterStarts(units)[static_cast<std::size_t>(caret_)];
  // What there is stays; only as much is added as there is room for.
  const int room = (characterLimit_ > 0 ? characterLimit_ : unlimited) - static_cast<int>(units.size());
  const std::u16string added = cut(toUtf16(text), room);
  if (!added.empty()) replace(at, at, added);
}

void TextInput::erase(int character) {
  const std::vector<int> starts = characterStarts(toUtf16(value_));
  if (character < 0 || character + 1 >= static_cast<int>(starts.size())) return;
  const auto index = static_cast<std::size_t>(character);
  replace(starts[index], starts[index + 1], {});
}

void TextInput::replace(int from, int to, const std::u16string& added) {
  std::u16string units = toUtf16(value_);
  const std::string after = fromUtf16(units.substr(static_cast<std::size_t>(to)));
  units.replace(static_cast<std::size_t>(from), static_cast<std::size_t>(to - from), added);
  setValue(fromUtf16(units));
  // Whoever hears of it may write something else there, which has the caret at its end.
  if (value_.ends_with(after)) caret_ = countCharacters(value_.substr(0, value_.size() - after.size()));
}

void TextInput::show() {
  Label* label = label_.get();
  if (!label) return;
  if (label->style().markup) {  // players may write brackets
    TextStyle style = label->style();
    style.markup = false;
    label->setStyle(std::move(style));
  }
  label->setText(value_.empty() && !focused_ ? defaultText_ : value_);
  const bool blinksOn = focused_ && std::fmod(engine().time(), 1.0) < 0.6;
  label->setCaret(blinksOn ? std::optional(caret_) : std::nullopt);
}

}  // namespace quav
