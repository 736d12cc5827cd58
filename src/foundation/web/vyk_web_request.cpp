#include "foundation/web/vyk_web_request.h"

#include <algorithm>

#include "base/log.h"
#include "base/numbers.h"
#include "base/text.h"

namespace quav {

std::string_view loggedHeader(std::string_view name, std::string_view value) {
  const std::string lower = toLower(name);
  const bool isSecret =
      std::ranges::any_of(std::array{"cookie", "authorization", "bearer"},
                          [&](const char* secret) { return lower.find(secret) != lower.npos; });
  return isSecret ? "***" : value;
}

VykWebRequest VykWebRequest::form(std::string url, const HttpHeaders& fields) {
  HttpRequest form = HttpRequest::form("", fields);
  VykWebRequest request("POST", std::move(url), std::move(form.body));
  for (const auto& [name, value] : form.headers) {
    Log::info("Header {}: {}", name, loggedHeader(name, value));
    request.headers.add(name, value);
  }
  return request;
}

int VykWebRequest::ParseResponseCode(std::string_view statusLine) {
  const std::size_t space = statusLine.find(' ');
  if (space == statusLine.npos) {
    Log::error("invalid response status: {}", statusLine);
    return 0;
  }
  const std::string_view rest = statusLine.substr(space + 1), code = rest.substr(0, rest.find(' '));
  const auto number = readNumber<std::int32_t>(code, NumberStyle::integer);
  if (!number) Log::error("invalid response code: {}", code);
  return number.value_or(0);
}

HttpCall VykWebRequest::Send(Http::Answered onDone) const {
  HttpRequest request(method, url, method == "POST" ? postData : "");
  request.headers.assign(headers.begin(), headers.end());
  if (!followsRedirects) request.maxRedirects = 0;
  const auto controller = VykWebController::Instance();
  return controller->engine().http().send(
      std::move(request), controller.get(), [onDone = std::move(onDone)](const HttpAnswer& answer) {
        for (const auto& [name, value] : answer.headers) {
          Log::info("Response Header {}: {}", name, loggedHeader(name, value));
        }
        if (onDone) onDone(answer);
      });
}

}  // namespace quav
