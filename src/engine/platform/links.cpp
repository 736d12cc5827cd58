#include "engine/platform/links.h"

#include <SDL_misc.h>

#include <algorithm>
#include <array>

#include "base/log.h"
#include "base/text.h"
#include "engine/http/web_address.h"

namespace quav {

bool Links::open(const std::string& address) {
  constexpr std::array schemes = {"http://", "https://", "mailto:"};
  const bool isKnown = std::ranges::any_of(
      schemes,
      [start = toLower(address.substr(0, 8))](const char* scheme) { return start.starts_with(scheme); });
  const bool isClean = std::ranges::none_of(address, [](unsigned char c) { return c <= ' ' || c == 0x7F; });
  if (!isKnown || !isClean) {
    Log::warning("An address that is no web page was not opened");
    return false;
  }
  desk_.note("links.open " + address.substr(0, address.find_first_of("?#")));  // what follows may be secret
  return !hasBrowser_ || SDL_OpenURL(address.c_str()) == 0;  // runs xdg-open, without a shell
}

bool Links::share(const std::string& text) { return open("mailto:?body=" + percentEncoded(text)); }

void Links::arrive(std::string address) {
  desk_.answer([this, address = std::move(address)] {
    if (!desk_.send(receiver_, "parseAndHandleUrl", address)) arrive(address);
  });
}

}  // namespace quav
