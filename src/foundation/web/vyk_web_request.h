#pragma once

#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "engine/http/http.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

// Who waits for the answers: a game reset ends it, and answers that come later are dropped.
class VykWebController : public SingletonBehaviour<VykWebController> {};

// One request to a server of the game:
//
//   VykWebRequest request("POST", url, json);
//   request.headers.add("Content-Type", "application/json");
//   request.Send([](const HttpAnswer& answer) { ... });
//
// There is always an answer, one with status 0 when the server could not be reached.
class VykWebRequest {
 public:
  VykWebRequest(std::string method, std::string url) : method(std::move(method)), url(std::move(url)) {}
  VykWebRequest(std::string method, std::string url, std::string body)
      : method(std::move(method)), url(std::move(url)), postData(std::move(body)) {}
  // A POST of text fields, as web pages send them.
  static VykWebRequest form(std::string url, const HttpHeaders& fields);

  // Can also be awaited, or asked every frame.
  HttpCall Send(Http::Answered onDone = {}) const;

  std::string method, url;
  std::string postData = std::string(1, '\0');   // only sent with POST, where servers expect something
  OrderedMap<std::string, std::string> headers;  // adding a name twice throws ArgumentError
  bool followsRedirects = true;                  // with these headers, and to whatever server

  // 200 of "HTTP/1.1 200 OK"; 0, which is logged, of what is no such line.
  static int ParseResponseCode(std::string_view statusLine);
};

// What a log may show of a header. Logs are sent to the support, who must not be able to sign in as the
// player.
std::string_view loggedHeader(std::string_view name, std::string_view value);

}  // namespace quav
