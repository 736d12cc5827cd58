#include "tools/content_builder/atlas.h"

#include <algorithm>
#include <functional>
#include <map>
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

void copyWithMargin(Picture& page, IVec2 corner, const Picture& picture) {
  const IVec2 last = picture.size - 1;
  for (int y = -margin; y < picture.size.y + margin; ++y) {
    for (int x = -margin; x < picture.size.x + margin; ++x) {
      page.at(corner.x + x, corner.y + y) = picture.at(std::clamp(x, 0, last.x), std::clamp(y, 0, last.y));
    }
  }
}

// Pictures in rows.
struct Page {
  struct Row {
    int y, height, width;
  };
  int height = usualHeight;
  std::vector<Row> rows{};

  // Its lower left corner, in the lowest row that is high enough. A flat picture rather begins a row than to
  // waste the space above it.
  std::optional<IVec2> place(IVec2 size) {
    Row* best = nullptr;
    for (Row& row : rows) {
      const bool fits = row.height >= size.y && row.width + size.x <= pageSide;
      if (fits && (!best || row.height < best->height)) best = &row;
    }
    if (!best || best->height > 2 * size.y) {
      const int y = rows.empty() ? 0 : rows.back().y + rows.back().height;
      if (y + size.y <= height) best = &rows.emplace_back(y, size.y, 0);
    }
    if (!best) return {};
    return IVec2(std::exchange(best->width, best->width + size.x), best->y);
  }
  // Sides that can be halved thrice make its smaller copies several times as fast.
  IVec2 size() const {
    const IVec2 used(std::ranges::max(rows, {}, &Row::width).width, rows.back().y + rows.back().height);
    return (used + 7) / 8 * 8;
  }
};

using Numbers = std::vector<std::size_t>;  // of pictures

std::vector<Numbers> byDrawing(const std::vector<AtlasPicture>& pictures) {
  std::map<std::string_view, Numbers> drawings;
  for (std::size_t i = 0; i < pictures.size(); ++i) drawings[pictures[i].drawing].push_back(i);
  std::vector<Numbers> all;
  for (auto& [name, drawing] : drawings) all.push_back(std::move(drawing));
  return all;
}

}  // namespace

Atlas packAtlas(const std::vector<AtlasPicture>& pictures) {
  Atlas atlas;
  atlas.places.resize(pictures.size());
  // Packed anew with each drawing that joins, since rows of like height waste the least.
  std::vector<std::pair<Numbers, Page>> pages;
  const auto join = [&](Numbers joined, const Numbers& drawing, std::size_t page, int height) {
    joined.insert(joined.end(), drawing.begin(), drawing.end());
    std::ranges::stable_sort(joined, std::greater(),
                             [&](std::size_t i) { return pictures[i].picture->size.y; });
    Page filled{height};
    std::vector<IVec2> corners;
    for (const std::size_t i : joined) {
      const auto corner = filled.place(pictures[i].picture->size + 2 * margin);
      if (!corner) return false;
      corners.push_back(*corner + margin);
    }
    for (std::size_t i = 0; i < joined.size(); ++i) atlas.places[joined[i]] = {page, corners[i]};
    pages[page] = {std::move(joined), std::move(filled)};
    return true;
  };
  for (const Numbers& drawing : byDrawing(pictures)) {
    std::size_t page = 0;
    while (page < pages.size() && !join(pages[page].first, drawing, page, pages[page].second.height)) ++page;
    if (page < pages.size()) continue;
    pages.emplace_back();
    if (!join({}, drawing, page, usualHeight) && !join({}, drawing, page, pageSide))
      throw RangeError(std::string(pictures[drawing[0]].drawing) + " is too large for one page");
  }

  for (const auto& [joined, page] : pages) {
    const IVec2 size = page.size();
    atlas.pages.push_back({size, std::vector<Color32>(std::size_t(size.x) * size.y)});
  }
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    copyWithMargin(atlas.pages[atlas.places[i].page], atlas.places[i].corner, *pictures[i].picture);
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
