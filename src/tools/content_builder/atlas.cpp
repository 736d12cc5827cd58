#include "tools/content_builder/atlas.h"

#include <algorithm>
#include <numeric>

namespace quav {
namespace {

constexpr int pageSide = 2048;
// Around each picture, its edge repeated: smaller copies of the page must not mix it with the next one.
constexpr int margin = 4;

void copyWithMargin(Picture& page, IVec2 corner, const Picture& picture) {
  const IVec2 last = picture.size - 1;
  for (int y = -margin; y < picture.size.y + margin; ++y) {
    for (int x = -margin; x < picture.size.x + margin; ++x) {
      page.at(corner.x + x, corner.y + y) = picture.at(std::clamp(x, 0, last.x), std::clamp(y, 0, last.y));
    }
  }
}

}  // namespace

// In rows, the highest pictures first.
Atlas packAtlas(const std::vector<const Picture*>& pictures) {
  std::vector<std::size_t> order(pictures.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, std::greater(), [&](std::size_t i) { return pictures[i]->size.y; });

  Atlas atlas;
  atlas.places.resize(pictures.size());
  std::vector<IVec2> used;  // of each page
  IVec2 next(0);
  int rowHeight = 0;
  for (const std::size_t i : order) {
    const IVec2 size = pictures[i]->size + 2 * margin;
    if (next.x + size.x > pageSide) next = {0, next.y + std::exchange(rowHeight, 0)};
    if (used.empty() || next.y + size.y > pageSide) {
      next = {0, 0};
      rowHeight = 0;
      used.emplace_back(0);
    }
    atlas.places[i] = {used.size() - 1, next + margin};
    next.x += size.x;
    rowHeight = std::max(rowHeight, size.y);
    used.back() = glm::max(used.back(), IVec2(next.x, next.y + size.y));
  }

  for (const IVec2 size : used) {
    atlas.pages.push_back({size, std::vector<Color32>(std::size_t(size.x) * size.y)});
  }
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    copyWithMargin(atlas.pages[atlas.places[i].page], atlas.places[i].corner, *pictures[i]);
  }
  return atlas;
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

}  // namespace quav
