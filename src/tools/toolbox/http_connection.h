#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/http/http.h"

namespace quav {

// One download: first, if wanted, a question how long it is, and then the whole. It follows redirects, and
// gives up when a server does not answer for a while.
class HttpConnection : public Tracked {
 public:
  static constexpr std::string_view USER_AGENT =
      "Mozilla/5.0 (Windows NT 6.1; WOW64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/27.0.1453.110 "
      "Safari/537.36";
  static constexpr int DEFAULT_TIMEOUT = 5000;  // milliseconds

  enum class ConnectionError { None, RequestStream, Request, Write, Read, Aborted, Timeout };
  enum class ConnectionState { None, Headers, Data };
  using HttpDoneDelegate = std::function<void(HttpConnection&)>;
  using HttpProgressDelegate = std::function<void(HttpConnection&)>;

  // With form data it is a POST. Names and values are sent as they are.
  HttpConnection(Engine& engine, std::string url, HttpHeaders postData = {});
  ~HttpConnection();

  const std::string& Url() const { return url_; }
  std::string FullUrl() const;  // with the form data

  void startContentLength();  // before anything else
  void start();               // at first, or once the length is known
  void stop();
  void cleanup();                   // forgets what came, and how it ended
  const std::string* Data() const;  // none after an error

  HttpDoneDelegate doneCallback;          // at the end of each of the two; may start or destroy it
  HttpProgressDelegate progressCallback;  // for each piece of the body

  bool Aborted = false, Done = false;
  ConnectionError Error = ConnectionError::None;
  ConnectionState State = ConnectionState::None;
  std::int64_t ContentLength = 0;  // -1 when the server does not say
  std::int64_t ReadLength = 0;
  std::string LastUrl;  // where redirects have led

 private:
  void send(HttpRequest request);
  void getResponse(const HttpAnswer& head);
  void read(std::string_view body);
  void finish(const HttpAnswer& answer);
  void letGo();  // of the request, from which nothing is heard any more
  void doError(const std::string& reason);
  void markDone();
  Routine<> watch();
  ConnectionError failure() const;

  Engine& engine_;
  std::string url_, postBytes_, readStream_;
  std::optional<HttpCall> request_;
  int letGo_ = 0;  // so many requests
  int redirects_ = 0;
  RoutineHandle timer_;
};
constexpr auto enumNames(HttpConnection::ConnectionError) {
  return std::array{"None", "RequestStream", "Request", "Write", "Read", "Aborted", "Timeout"};
}

}  // namespace quav
