#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/ui/layout/extent.h"

namespace quav {

class Material;
class Sprite;
class Texture;

// Pictures as rectangles: what a widget appends when it is asked to fill itself. Positions are in the
// widget's own space, so that a moved widget need not fill itself again.
class Quads {
 public:
  struct Corner {
    Vec2 position, uv;
    Color color;
  };
  // Lower left, lower right, upper right, upper left.
  using Quad = std::array<Corner, 4>;

  // Quads that follow one another with one paint are drawn together.
  struct Paint {
    std::shared_ptr<const Texture> texture;  // plain colour when there is none
    std::shared_ptr<const Sprite> sprite;    // where its further textures come from, such as an opacity mask
    std::shared_ptr<const Material> material;  // the plain one of sprites when there is none
    friend bool operator==(const Paint&, const Paint&) = default;
  };
  struct Run {
    Paint paint;
    std::vector<Quad> quads;
    std::vector<Rect> covers;  // where nothing behind them shows
  };

  // Everything added from now on is painted with this.
  void setPaint(Paint paint) {
    if (runs_.empty() || runs_.back().paint != paint) runs_.push_back({std::move(paint), {}, {}});
  }
  void add(const Quad& quad) {
    if (runs_.empty()) runs_.emplace_back();
    runs_.back().quads.push_back(quad);
  }
  void add(Rect place, Rect uv, Color color) {
    add({{{{place.x, place.y}, {uv.x, uv.y}, color},
          {{place.right(), place.y}, {uv.right(), uv.y}, color},
          {{place.right(), place.top()}, {uv.right(), uv.top()}, color},
          {{place.x, place.top()}, {uv.x, uv.top()}, color}}});
  }

  // Through the last quads nothing behind them is seen there.
  void addCover(Rect place, Color color) {
    const Paint& paint = runs_.back().paint;
    if (!paint.material && !paint.sprite && color.a >= 1 && place.width > 0 && place.height > 0)
      runs_.back().covers.push_back(place);
  }

  // Turns everything about an upright or a level line through the centre.
  void mirror(Vec2 center, bool leftToRight, bool upsideDown) {
    for (Run& run : runs_) {
      for (Rect& cover : run.covers) {
        if (leftToRight) cover.x = 2 * center.x - cover.right();
        if (upsideDown) cover.y = 2 * center.y - cover.top();
      }
      for (Quad& quad : run.quads) {
        for (Corner& corner : quad) {
          if (leftToRight) corner.position.x = 2 * center.x - corner.position.x;
          if (upsideDown) corner.position.y = 2 * center.y - corner.position.y;
        }
      }
    }
  }

  void clear() { runs_.clear(); }
  const std::vector<Run>& runs() const { return runs_; }
  Rect bounds() const {
    Extent extent;
    for (const Run& run : runs_) {
      for (const Quad& quad : run.quads) {
        for (const Corner& corner : quad) extent.include(corner.position);
      }
    }
    return extent.rect();
  }

 private:
  std::vector<Run> runs_;
};

}  // namespace quav
