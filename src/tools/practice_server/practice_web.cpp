#include "tools/practice_server/practice_web.h"

#include <httplib.h>

#include <atomic>
#include <chrono>
#include <future>
#include <optional>
#include <thread>

#include "base/enum_names.h"
#include "base/log.h"
#include "engine/engine.h"
#include "tools/practice_server/practice_server.h"

namespace quav {
namespace {

constexpr std::size_t largestRequest = 64 << 20;  // letters to the support hold whole saves

}  // namespace

struct PracticeWeb::Listener {
  // None when the server ends first.
  template <class T>
  std::optional<T> waitFor(std::future<T> answer) {
    while (answer.wait_for(std::chrono::milliseconds(10)) != std::future_status::ready) {
      if (isEnding) return std::nullopt;
    }
    return answer.get();
  }

  httplib::Server web;
  std::atomic<bool> isEnding = false;
  std::thread thread;
};

PracticeWeb::PracticeWeb(Engine& engine, PracticeServer& server, int port)
    : listener_(std::make_unique<Listener>()) {
  httplib::Server& web = listener_->web;
  using Answer = PracticeServer::Answer;
  const auto answerBy = [&](Answer (PracticeServer::*operation)(const std::string&, const std::string&)) {
    // It reads the form itself: the library refuses those of more than 8 KB, and players can be busy.
    return [&engine, &server, operation, listener = listener_.get(), isHere = std::weak_ptr(here_)](
               const httplib::Request& request, httplib::Response& response,
               const httplib::ContentReader& read) {
      std::string body;
      const bool isWhole = read([&](const char* bytes, std::size_t size) {
        body.append(bytes, size);
        return true;
      });
      if (!isWhole) return;
      httplib::Params form;
      httplib::detail::parse_query_text(body, form);
      const std::string token = request.get_header_value("Bearer");
      const std::string data = form.contains("data") ? form.find("data")->second : "";
      const auto promise = std::make_shared<std::promise<Answer>>();
      engine.post([=, &server] {
        if (isHere.expired()) return;
        try {
          promise->set_value((server.*operation)(token, data));
        } catch (...) {
          Log::currentException("a request to the practice server");
          promise->set_exception(std::current_exception());
        }
      });
      const std::optional<Answer> answer = listener->waitFor(promise->get_future());
      if (answer && answer->isSilent) {
        for (int i = 0; i < 600 && !listener->isEnding; ++i) {
          std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
      }
      if (answer) response.set_content(answer->text, "application/json");
    };
  };
  // The library limits only requests that say how long they are, and not what is packed in them.
  web.set_payload_max_length(largestRequest);
  web.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
    using Result = httplib::Server::HandlerResponse;
    const bool isKnown = request.has_header("Content-Length") && !request.has_header("Transfer-Encoding") &&
                         !request.has_header("Content-Encoding");
    if (isKnown || request.method == "GET") return Result::Unhandled;
    response.status = 411;
    return Result::Handled;
  });
  web.Post("/quav2auth", answerBy(&PracticeServer::answerAuth));
  web.Post("/quav2rh", answerBy(&PracticeServer::answerGame));
  web.Post("/quav2csr", [&server](const httplib::Request& request, httplib::Response&) {
    server.keepLetter(request.body);
  });
  web.Get("/practice/(\\w+)",
          [&engine, &server](const httplib::Request& request, httplib::Response& response) {
            const auto how = valueNamed<Mischief>(request.matches[1].str());
            if (how) {
              engine.post([&server, how] { server.misbehave(*how); });
            } else {
              response.status = 404;
            }
          });

  const char* host = "127.0.0.1";
  if (port == 0) {
    port = web.bind_to_any_port(host);
  } else if (!web.bind_to_port(host, port)) {
    throw Error(fmt::format("port {} is taken", port));
  }
  address_ = fmt::format("http://{}:{}/", host, port);
  listener_->thread = std::thread([this] { listener_->web.listen_after_bind(); });
}

// Nobody will answer those that wait now.
PracticeWeb::~PracticeWeb() {
  listener_->isEnding = true;
  listener_->web.stop();
  listener_->thread.join();
}

}  // namespace quav
