#include "engine/http/web_address.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <memory>

#include "base/text.h"

namespace quav {
namespace {

std::string taken(char* text) {  // from libcurl
  const std::unique_ptr<char, decltype(&curl_free)> owner(text, curl_free);
  return text ? text : "";
}

}  // namespace

std::optional<WebAddress> WebAddress::parse(const std::string& text) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), curl_url_cleanup);
  constexpr unsigned flags = CURLU_NON_SUPPORT_SCHEME | CURLU_PATH_AS_IS;
  const bool isWhole = text.find('\0') == text.npos;
  if (!isWhole || curl_url_set(address.get(), CURLUPART_URL, text.c_str(), flags) != CURLUE_OK) return {};
  const auto part = [&](CURLUPart which) {
    char* found = nullptr;
    if (curl_url_get(address.get(), which, &found, 0) != CURLUE_OK) return std::string();
    return taken(found);
  };
  return WebAddress{toLower(part(CURLUPART_SCHEME)), toLower(part(CURLUPART_HOST)), part(CURLUPART_PATH),
                    part(CURLUPART_QUERY)};
}

std::optional<std::string> redirected(const std::string& from, const std::string& location) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), curl_url_cleanup);
  char* found = nullptr;
  if (curl_url_set(address.get(), CURLUPART_URL, from.c_str(), 0) != CURLUE_OK ||
      curl_url_set(address.get(), CURLUPART_URL, location.c_str(), 0) != CURLUE_OK ||
      curl_url_get(address.get(), CURLUPART_URL, &found, 0) != CURLUE_OK)
    return {};
  const std::string target = taken(found);
  const bool isSecret = toLower(from).starts_with("https:");
  return isSecret && !target.starts_with("https:") ? std::nullopt : std::optional(target);
}

std::string percentEncoded(const std::string& text) {
  return taken(curl_easy_escape(nullptr, text.c_str(), static_cast<int>(text.size())));
}

std::string formEncoded(std::string_view text) {
  std::string encoded;
  for (const char c : text) {
    const bool plain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                       std::string_view("-._*").find(c) != std::string_view::npos;
    if (plain) {
      encoded += c;
    } else if (c == ' ') {
      encoded += '+';
    } else {
      encoded += fmt::format("%{:02X}", static_cast<unsigned char>(c));
    }
  }
  return encoded;
}

}  // namespace quav
