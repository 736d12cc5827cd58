#pragma once

#include <optional>
#include <string>

#include "engine/text/text_layout.h"
#include "engine/ui/widget.h"

namespace quav {

// The colours and edges of a text, besides the widget's own colour.
struct TextLook {
  enum class Effect { none, shadow, outline };

  static void describe(TypeBuilder<TextLook>& type);
  friend bool operator==(const TextLook&, const TextLook&) = default;

  bool gradient = false;  // from the top of the letters to the baseline, multiplied with their colour
  Color gradientTop, gradientBottom{0.7f, 0.7f, 0.7f, 1};
  Effect effect = Effect::none;
  Color effectColor{0, 0, 0, 1};
  Vec2 effectDistance{1, 1};  // in units; a shadow falls to the right and down. Shrinks with the letters
};
constexpr auto enumNames(TextLook::Effect) { return std::array{"none", "shadow", "outline"}; }

// A text on the user interface. Where the text is smaller than the widget, it stands at the widget's pivot.
class Label : public Widget {
 public:
  static void describe(TypeBuilder<Label>& type);

  // Of labels whose style names none.
  static constexpr std::string_view standardFont = "fonts/text";

  const std::string& text() const { return text_; }
  void setText(std::string text);

  // How letters are set, and how they look. Both can be taken from one label and given to another.
  const TextStyle& style() const { return style_; }
  void setStyle(TextStyle style);
  const TextLook& look() const { return look_; }
  void setLook(TextLook look);

  float fontSize() const { return style_.size; }
  void setFontSize(float size);
  void setFont(std::shared_ptr<const Font> font);
  void setOverflow(Overflow overflow);
  void setEffectColor(Color color);

  // Where every letter stands, from the upper left corner of `textBox`. Worked out when first asked for, or
  // at once where the text decides the size of the widget.
  const TextLayout& layout();
  Vec2 printedSize() { return layout().size; }
  Rect textBox();
  void relayoutNow();

  // Letters beyond that many are not drawn, though they keep their place. All are when unset.
  void setShownCharacters(std::optional<int> count);

  // A caret before that character, for whoever types.
  void setCaret(std::optional<int> character);

  void fill(Quads& quads) override;
  void OnBeforeDraw(Camera& camera) override;

 private:
  // How the label's own space lies on the pixels of the screen.
  struct PixelGrid {
    Vec2 origin{0};   // of the label, in pixels
    float scale = 1;  // pixels for a unit
    bool upright = false;
    bool isNear(const PixelGrid& other) const;
  };
  struct Shape;
  struct Sheet;

  PixelGrid gridOn(const Camera& camera) const;
  std::vector<Sheet> shapes();
  void changed();

  std::string text_;
  TextStyle style_;
  TextLook look_;
  std::optional<int> shownCharacters_, caret_;

  TextLayout layout_;
  bool laidOut_ = false;
  IVec2 laidOutSize_{0};  // for a widget of that size and pivot
  Vec2 laidOutPivot_{0};

  std::optional<PixelGrid> lastGrid_;  // of the last frame
  PixelGrid drawnGrid_;                // that the letters were drawn for
};

}  // namespace quav
