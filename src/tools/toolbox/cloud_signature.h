#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/http/http.h"

namespace quav {

struct CloudCredentials {
  std::string key, secret;
  std::string token;  // of guests, whose credentials end soon
};

// Adds the headers by which a cloud storage knows who sends the request, and that nobody has changed it. They
// cover all headers that it has by then. The address has no query, and its path is encoded.
void signRequest(HttpRequest& request, const CloudCredentials& credentials, std::string_view region,
                 std::string_view service, std::int64_t now);

}  // namespace quav
