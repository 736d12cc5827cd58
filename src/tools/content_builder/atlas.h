#pragma once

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

struct AtlasPicture {
  const Picture* picture;
  // What is cut from one drawing stands on one page: whoever shows it changes from one to another.
  std::string_view drawing;
};

Atlas packAtlas(const std::vector<AtlasPicture>& pictures);

// Gives clear pixels the colour of their neighbours, which is seen wherever a picture is drawn larger or
// smaller.
void spreadColors(Picture& picture);

// Leaves out the clear border, all but a pixel, and gives the corner of what is left.
IVec2 cropToVisible(Picture& picture);

}  // namespace quav
