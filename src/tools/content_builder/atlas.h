#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "engine/graphics/picture.h"

namespace quav {

// Pictures side by side on a few pages, so that many sprites can be drawn at once.
struct Atlas {
  struct Place {
    std::size_t page;
    IVec2 corner;  // the lower left
  };
  std::vector<Picture> pages;
  std::vector<Place> places;  // of each picture, in the order given
};

// Larger pictures stand alone.
constexpr int largestInAtlas = 1024;

Atlas packAtlas(std::span<const Picture* const> pictures);
// The same for the layers of one drawing, all on one page that is as small as it can be.
Atlas packTogether(std::string_view drawing, std::span<const Picture* const> layers);

// Gives clear pixels the colour of their neighbours, which is seen wherever a picture is drawn larger or
// smaller.
void spreadColors(Picture& picture);

// Leaves out the clear border, all but a pixel, and gives the corner of what is left.
IVec2 cropToVisible(Picture& picture);

// Where a picture holds more than clear pixels, as the class Sprite has it.
struct VisibleCells {
  IVec2 grid{1};
  std::vector<int> cells;
};
VisibleCells visibleCells(const Picture& picture);

// The largest upright rectangle through which nothing shows, however small the picture is drawn. Empty when
// there is none worth mentioning.
Rect opaquePart(const Picture& picture);

}  // namespace quav
