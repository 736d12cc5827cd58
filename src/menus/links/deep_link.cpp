#include "menus/links/deep_link.h"

#include <ranges>
#include <string_view>

#include "base/log.h"
#include "engine/http/web_address.h"

namespace quav {
namespace {

constexpr std::string_view linkHost = "link.quav.example";

// A part with a slash at its end keeps it, and so names nothing.
std::string lastPart(const std::string& path) {
  return path.size() < 2 ? "" : path.substr(path.rfind('/', path.size() - 2) + 1);
}

}  // namespace

std::optional<DeepLink> DeepLink::parse(const std::string& text) {
  const auto address = WebAddress::parse(text);
  DeepLink link;
  if (address) link.action = lastPart(address->path);
  if (link.action.empty() || address->host.empty()) {
    Log::info("DeepLink missing data");
    return {};
  }
  const bool isOurs = address->scheme.starts_with("vyk") ||
                      (address->scheme.starts_with("http") && address->host == linkHost);
  if (!isOurs) {
    Log::info("Unknown deeplink format");
    return {};
  }
  for (const auto part : std::views::split(address->query, '&')) {
    const std::string_view pair(part.begin(), part.end());
    const std::size_t equals = pair.find('=');
    if (equals == pair.npos) continue;
    const std::string_view value = pair.substr(equals + 1);
    link.keys[std::string(pair.substr(0, equals))] = value.substr(0, value.find('='));
  }
  return link;
}

}  // namespace quav
