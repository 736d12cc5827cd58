#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>

#include "base/value.h"

namespace quav {

// Pictures of a monster at rest, put together from the parts of its drawing. All are 128 units wide and high.
// In a folder's figures.json:
//
//   { "bombu": { "face": [140, 120, 74], "back": "#cdb0ee", "images": { "mouth": 2 } } }
//
// gives the whole body, "monsters/bombu/icon", and its face in a disc of that colour,
// "monsters/bombu/portrait". The face is the middle and the radius in the drawing; images are those that
// differ from the rig's first ones.
std::set<std::string> figurePaths(const Value& figures, const std::string& folder);

// SVG drawings by path. `read` gives a rig or a drawing by its path.
using SourceReader =
    std::function<std::span<const std::byte>(const std::string& path, const std::string& kind)>;
std::map<std::string, std::string> drawFigures(const Value& figures, const std::string& folder,
                                               const SourceReader& read);

}  // namespace quav
