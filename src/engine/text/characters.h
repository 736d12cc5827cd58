#pragma once

#include <string_view>
#include <vector>

namespace quav {

// Where each character of the text begins, as a reader counts them: a letter with its accents is one, and so
// is a family of joined pictures. One more stands for the end.
std::vector<int> characterStarts(std::u16string_view text);
// Where a line of the text may end.
std::vector<int> lineEnds(std::u16string_view text);

}  // namespace quav
