#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/ref.h"
#include "engine/scene/routine.h"

namespace quav {

class Engine;
struct HttpAnswer;

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;  // in the order sent

struct HttpRequest {
  HttpRequest(std::string url) : url(std::move(url)) {}
  HttpRequest(const char* url) : url(url) {}
  HttpRequest(std::string method, std::string url, std::string body = "")
      : method(std::move(method)), url(std::move(url)), body(std::move(body)) {}
  // A POST of text fields, as web pages send them.
  static HttpRequest form(std::string url, const HttpHeaders& fields);

  std::string method = "GET";
  std::string url;  // http or https
  HttpHeaders headers;
  std::string body;
  int maxRedirects = 5;
  std::size_t largestAnswer = 64 << 20;  // a longer body counts as failed
  // Gets the body of a success piece by piece as it comes, on the main thread, and the answer then has none.
  // For what is too long to be kept in memory.
  std::function<void(std::string_view)> received;
  // Gets status and headers as soon as they are there, on the main thread and before any of the body.
  std::function<void(const HttpAnswer&)> begun;

  // Seconds after which it counts as failed: without a connection, without any new byte, and in all.
  double connectTimeout = 15;
  double stallTimeout = 30;
  double totalTimeout = 600;
};

struct HttpAnswer {
  int status = 0;       // 0 when no whole answer came
  std::string error{};  // why, in that case
  HttpHeaders headers{};
  std::string body{};

  bool isSuccess() const { return status >= 200 && status < 300; }
  // The first of that name, upper or lower case alike.
  const std::string* header(std::string_view name) const;
};

// A request on its way. Await it in a routine, ask it every frame, or let go of it:
//
//   const HttpAnswer answer = co_await engine().http().send("https://...");
class HttpCall {
 public:
  bool isAnswered() const { return state_->answer.has_value(); }
  const HttpAnswer& answer() const { return state_->answer.value(); }
  // How much of the body has come, from 0 to 1; stays 0 when the server does not say how long it is.
  double progress() const { return state_->answer ? 1 : state_->progress.load(); }
  std::size_t sent() const { return state_->sent; }  // bytes of the request's own body

  // The answer then comes in the next step, with status 0.
  void cancel() { state_->cancelled = true; }

  auto operator co_await() const {
    struct Awaiter : detail::Wait {
      HttpCall call;
      HttpAnswer await_resume() const { return call.answer(); }
    };
    return Awaiter{{.ready = [call = *this] { return call.isAnswered(); }}, *this};
  }

 private:
  friend class Http;
  struct State {
    std::function<void(const HttpAnswer&)> answered;
    Liveness owner;
    std::optional<HttpAnswer> answer;
    std::atomic<double> progress = 0;
    std::atomic<std::size_t> sent = 0;
    std::atomic<bool> cancelled = false;

    std::string url;
    std::function<void(std::string_view)> received;
    std::function<void(const HttpAnswer&)> begun;
    bool isStreamed = false;
    std::mutex piecesMutex;
    // What came and is not yet passed on.
    std::optional<HttpAnswer> head;
    std::string pieces;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

// Sends web requests. Each gets one answer, whatever happens: on the main thread, never inside the call
// that sent it, and before that frame's routines.
class Http {
 public:
  using Answered = std::function<void(const HttpAnswer&)>;

  explicit Http(Engine&);
  Http(const Http&) = delete;
  ~Http();  // drops what is still on its way

  HttpCall send(HttpRequest request, Answered answered = {});
  // The answer is only told while the owner lives.
  HttpCall send(HttpRequest request, const Tracked* owner, Answered answered);

  void step();

 private:
  struct Transfer;
  class Worker;
  static void passOn(HttpCall::State& call);
  static void answer(HttpCall::State& call, HttpAnswer answer);

  std::unique_ptr<Worker> worker_;  // from the first request on
  std::vector<std::shared_ptr<HttpCall::State>> waiting_;
};

}  // namespace quav
