#pragma once

#include "engine/ui/widget.h"

namespace quav {

// Shows a sprite, or a rectangle of plain colour while it has none. A sprite that carries an "_Alpha" texture
// takes its opacity from there.
class SpriteWidget : public Widget {
 public:
  // How the picture covers the widget: stretched; with a frame that keeps its size; repeated; or only a part.
  enum class Mode { simple, sliced, tiled, filled };
  // How the part grows. The turns go clockwise: about the lower left corner from the left edge, about the
  // middle of the lower edge from the left, about the centre from the top.
  enum class Fill { right, up, quarterTurn, halfTurn, fullTurn };

  static void describe(TypeBuilder<SpriteWidget>& type);

  const std::shared_ptr<Sprite>& sprite() const { return sprite_; }
  void setSprite(std::shared_ptr<Sprite> sprite);
  const std::shared_ptr<Material>& material() const { return material_; }
  void setMaterial(std::shared_ptr<Material> material);  // none for the usual one

  Mode mode() const { return mode_; }
  void setMode(Mode mode);
  Fill fillStyle() const { return fillStyle_; }
  void setFillStyle(Fill style);
  float fillAmount() const { return fillAmount_; }  // 0 to 1
  void setFillAmount(float amount);
  bool fillsBackwards() const { return fillsBackwards_; }  // from the other end
  void setFillsBackwards(bool backwards);

  // As in a mirror, with frame and filled part.
  bool flipX() const { return flipX_; }
  bool flipY() const { return flipY_; }
  void setFlipX(bool flip);
  void setFlipY(bool flip);

  void resizeToPicture();   // as large as it was drawn
  void makePixelPerfect();  // that, and the object at a whole position

  void fill(Quads& quads) override;

 private:
  Quads::Paint paint() const;
  template <class T>
  void change(T& member, T value);

  std::shared_ptr<Sprite> sprite_;
  std::shared_ptr<Material> material_;
  Mode mode_ = Mode::simple;
  Fill fillStyle_ = Fill::right;
  float fillAmount_ = 1;
  bool fillsBackwards_ = false, flipX_ = false, flipY_ = false;
};

constexpr auto enumNames(SpriteWidget::Mode) { return std::array{"simple", "sliced", "tiled", "filled"}; }
constexpr auto enumNames(SpriteWidget::Fill) {
  return std::array{"right", "up", "quarterTurn", "halfTurn", "fullTurn"};
}

}  // namespace quav
