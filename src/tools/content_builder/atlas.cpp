#include "tools/content_builder/atlas.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <numeric>
#include <optional>
#include <utility>

#include "base/error.h"

namespace quav {
namespace {

constexpr int pageSide = 2048;
// Pages are this high when they can be, since several processors read several pages at once.
constexpr int usualHeight = 1032;
// Around each picture, its edge repeated: smaller copies of the page must not mix it with the next one.
constexpr int margin = 4;
// Where a picture is drawn smaller, up to five times, each of its pixels is seen that far around it.
constexpr int reach = 8;

void copyWithMargin(Picture& page, IVec2 corner, const Picture& picture) {
  const IVec2 last = picture.size - 1;
  for (int y = -margin; y < picture.size.y + margin; ++y) {
    for (int x = -margin; x < picture.size.x + margin; ++x) {
      page.at(corner.x + x, corner.y + y) = picture.at(std::clamp(x, 0, last.x), std::clamp(y, 0, last.y));
    }
  }
}

// Pictures as low as they can stand, side by side and above each other.
class Page {
 public:
  Page(int width, int height) : height_(height), steps_{{0, 0}, {width, height}} {}

  // Its lower left corner, if there is room.
  std::optional<IVec2> place(IVec2 size) {
    std::optional<IVec2> best;
    for (std::size_t i = 0; i + 1 < steps_.size() && steps_[i].x + size.x <= steps_.back().x; ++i) {
      int y = steps_[i].y;
      for (std::size_t under = i; steps_[under].x < steps_[i].x + size.x; ++under)
        y = std::max(y, steps_[under].y);
      if (y + size.y <= height_ && (!best || y < best->y)) best = IVec2(steps_[i].x, y);
    }
    if (best) cover(*best, size);
    return best;
  }
  // Sides that can be halved thrice make its smaller copies several times as fast.
  IVec2 size() const { return (used_ + 7) / 8 * 8; }

 private:
  // Free from this height on, as far as the next step.
  struct Step {
    int x, y;
  };

  void cover(IVec2 corner, IVec2 size) {
    const auto after = std::ranges::upper_bound(steps_, corner.x + size.x, {}, &Step::x);
    const Step rest{corner.x + size.x, std::prev(after)->y};
    const auto first = std::ranges::lower_bound(steps_, corner.x, {}, &Step::x);
    const auto at = steps_.erase(first, after);
    steps_.insert(at, {{corner.x, corner.y + size.y}, rest});
    used_ = glm::max(used_, corner + size);
  }

  int height_;
  std::vector<Step> steps_;  // the last is the page's right edge
  IVec2 used_{0};
};

using Numbers = std::vector<std::size_t>;  // of pictures

struct FilledPage {
  IVec2 size;
  Numbers pictures;
  std::vector<IVec2> corners;
};

// None when they do not fit. The highest stand first, which wastes the least.
std::optional<FilledPage> fill(std::span<const Picture* const> pictures, Numbers numbers, int width,
                               int height) {
  std::ranges::stable_sort(numbers, std::greater(), [&](std::size_t i) { return pictures[i]->size.y; });
  Page page(width, height);
  std::vector<IVec2> corners;
  for (const std::size_t i : numbers) {
    const auto corner = page.place(pictures[i]->size + 2 * margin);
    if (!corner) return {};
    corners.push_back(*corner + margin);
  }
  return FilledPage{page.size(), std::move(numbers), std::move(corners)};
}

Atlas drawn(std::span<const Picture* const> pictures, const std::vector<FilledPage>& pages) {
  Atlas atlas;
  atlas.places.resize(pictures.size());
  for (const auto& [size, numbers, corners] : pages) {
    Picture& page = atlas.pages.emplace_back(size, std::vector<Color32>(std::size_t(size.x) * size.y));
    for (std::size_t i = 0; i < numbers.size(); ++i) {
      atlas.places[numbers[i]] = {atlas.pages.size() - 1, corners[i]};
      copyWithMargin(page, corners[i], *pictures[numbers[i]]);
    }
  }
  return atlas;
}

bool isVisible(const Picture& picture, IVec2 from, IVec2 to) {
  for (int y = from.y; y < to.y; ++y) {
    for (int x = from.x; x < to.x; ++x) {
      if (picture.at(x, y).a > 0) return true;
    }
  }
  return false;
}

}  // namespace

Atlas packAtlas(std::span<const Picture* const> pictures) {
  std::vector<FilledPage> pages;
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    // Packed anew with each that joins.
    const auto join = [&](FilledPage& page) {
      Numbers joined = page.pictures;
      joined.push_back(i);
      auto filled = fill(pictures, std::move(joined), pageSide, usualHeight);
      if (filled) page = std::move(*filled);
      return filled.has_value();
    };
    if (std::ranges::none_of(pages, join)) join(pages.emplace_back());
  }
  return drawn(pictures, pages);
}

Atlas packTogether(std::string_view drawing, std::span<const Picture* const> layers) {
  Numbers all(layers.size());
  std::iota(all.begin(), all.end(), std::size_t{0});
  std::optional<FilledPage> smallest;
  for (int width = pageSide / 16; width <= pageSide; width += pageSide / 16) {
    auto page = fill(layers, all, width, pageSide);
    const auto area = [](const FilledPage& page) { return page.size.x * page.size.y; };
    if (page && (!smallest || area(*page) < area(*smallest))) smallest = std::move(page);
  }
  if (!smallest) throw RangeError(std::string(drawing) + " is too large for one page");
  return drawn(layers, {std::move(*smallest)});
}

void spreadColors(Picture& picture) {
  constexpr int reach = 4;
  std::vector<bool> colored(picture.pixels.size());
  std::vector<int> edge;
  for (std::size_t i = 0; i < picture.pixels.size(); ++i) {
    if (picture.pixels[i].a == 0) continue;
    colored[i] = true;
    edge.push_back(static_cast<int>(i));
  }
  for (int step = 0; step < reach; ++step) {
    std::vector<int> next;
    for (const int i : edge) {
      const int x = i % picture.size.x, y = i / picture.size.x;
      const auto spreadTo = [&](int toX, int toY) {
        if (toX < 0 || toY < 0 || toX >= picture.size.x || toY >= picture.size.y) return;
        const int to = toY * picture.size.x + toX;
        if (colored[to]) return;
        colored[to] = true;
        const Color32 color = picture.pixels[i];
        picture.pixels[to] = {color.r, color.g, color.b, 0};
        next.push_back(to);
      };
      spreadTo(x - 1, y);
      spreadTo(x + 1, y);
      spreadTo(x, y - 1);
      spreadTo(x, y + 1);
    }
    edge = std::move(next);
  }
}

IVec2 cropToVisible(Picture& picture) {
  IVec2 from = picture.size, to(0);
  for (int y = 0; y < picture.size.y; ++y) {
    for (int x = 0; x < picture.size.x; ++x) {
      if (picture.at(x, y).a == 0) continue;
      from = glm::min(from, IVec2(x, y));
      to = glm::max(to, IVec2(x, y));
    }
  }
  from = glm::max(from - 1, IVec2(0));
  to = glm::min(to + 2, picture.size);
  if (to.x <= from.x || to.y <= from.y) from = IVec2(0), to = IVec2(1);  // nothing is visible

  Picture cropped{to - from, {}};
  cropped.pixels.reserve(static_cast<std::size_t>(cropped.size.x) * cropped.size.y);
  for (int y = from.y; y < to.y; ++y) {
    const auto row = picture.pixels.begin() + static_cast<std::ptrdiff_t>(y) * picture.size.x;
    cropped.pixels.insert(cropped.pixels.end(), row + from.x, row + to.x);
  }
  picture = std::move(cropped);
  return from;
}

VisibleCells visibleCells(const Picture& picture) {
  // What a cell costs besides its pixels, as if it were wider and higher by so much.
  constexpr int burden = 10;
  const auto costOf = [](IVec2 size) { return std::int64_t{size.x + burden} * (size.y + burden); };

  VisibleCells best;
  std::int64_t least = costOf(picture.size) * 2 / 3;  // or else it is not worth the trouble
  for (int side = 32; side <= 256; side *= 2) {
    const IVec2 grid = (picture.size + side - 1) / side;
    VisibleCells some{grid, {}};
    for (int i = 0; i < grid.x * grid.y; ++i) {
      const IVec2 cell(i % grid.x, i / grid.x);
      const IVec2 from = glm::max(cell * picture.size / grid - reach, IVec2(0)),
                  to = glm::min((cell + 1) * picture.size / grid + 1 + reach, picture.size);
      if (isVisible(picture, from, to)) some.cells.push_back(i);
    }
    const std::int64_t cost = std::ssize(some.cells) * costOf(picture.size / grid);
    if (cost < least) least = cost, best = std::move(some);
  }
  return best;
}

Rect opaquePart(const Picture& picture) {
  constexpr int least = 32;
  Rect best;
  std::vector<int> heights(picture.size.x + 1);  // how far down from here each column is opaque; ends with 0
  for (int y = 0; y < picture.size.y; ++y) {
    std::vector<int> rising;  // columns, each higher than the one before
    for (int x = 0; x <= picture.size.x; ++x) {
      if (x < picture.size.x) heights[x] = picture.at(x, y).a == 255 ? heights[x] + 1 : 0;
      while (!rising.empty() && heights[rising.back()] >= heights[x]) {
        const int height = heights[rising.back()];
        rising.pop_back();
        const int left = rising.empty() ? 0 : rising.back() + 1;
        if (static_cast<float>((x - left) * height) > best.width * best.height)
          best = {float(left), float(y + 1 - height), float(x - left), float(height)};
      }
      rising.push_back(x);
    }
  }
  best = {best.x + reach, best.y + reach, best.width - 2 * reach, best.height - 2 * reach};
  return std::min(best.width, best.height) >= least ? best : Rect();
}

}  // namespace quav
