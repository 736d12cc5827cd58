#include "localization/vyk_localization.h"

namespace quav {

VykLocalization& VykLocalization::Instance() {
  static VykLocalization one;
  return one;
}

std::string VykLocalization::getString(std::string_view key) const {
  const std::string* text = texts.find(key);
  return text ? *text : std::string(key);
}

}  // namespace quav
