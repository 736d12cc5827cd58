#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quav {

// The parts of an address as they stand in it: nothing is decoded but the case of scheme and host, which are
// in small letters.
struct WebAddress {
  static std::optional<WebAddress> parse(const std::string& text);  // none unless it has scheme and host

  std::string scheme, host, path, query;
};

// Where a redirect from there leads, also when it names only a path. None when it is no address, or would
// leave https.
std::optional<std::string> redirected(const std::string& from, const std::string& location);

// A text as it stands in an address, whatever is in it.
std::string percentEncoded(const std::string& text);
std::string formEncoded(std::string_view text);  // the same in a form, whose spaces are "+"

}  // namespace quav
