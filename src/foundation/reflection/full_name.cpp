#include "foundation/reflection/full_name.h"

namespace quav {

// Namespaces are written small.
std::string fullNameOf(const Type& type) {
  const std::string& written = type.fullName();
  std::string name;
  std::size_t part = 0;
  for (std::size_t i = 0; i < written.size(); ++i) {
    if (written.compare(i, 2, "::") == 0) {
      name += written[part] >= 'A' && written[part] <= 'Z' ? '+' : '.';
      part = ++i + 1;
    } else {
      name += written[i];
      if (std::string_view("<, ").find(written[i]) != std::string_view::npos) part = i + 1;
    }
  }
  return name;
}

}  // namespace quav
