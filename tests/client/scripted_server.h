#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "engine/http/local_server.h"
#include "json/json_reader.h"

namespace quav {

// One request of the client to the game server, and how a test answers it.
struct ServerRequest {
  std::string method, path, bearer;
  std::string body;  // of the field "data"

  bool isAuth() const { return path.ends_with("quav2auth"); }
  JsonObject auth() const { return JsonReader(body).readObject(); }
  JsonObject game() const { return JsonReader(body).readArray().getJsonObject(0); }
  std::string name() const {
    return isAuth() || body.empty() ? "" : game().getString("request").value_or("");
  }
  JsonObject data() const { return game().getJsonObject("data"); }
};
struct ServerAnswer {
  std::string body;
  int status = 200;
  std::string location{};  // of a redirect
};

// A game server that says what the test wants, and remembers what it was asked.
class ScriptedServer {
 public:
  using Respond = std::function<ServerAnswer(const ServerRequest&)>;

  std::string address() const { return server_.url("/"); }

  void respond(Respond how) {
    const std::scoped_lock lock(mutex_);
    respond_ = std::move(how);
  }
  std::vector<ServerRequest> requests() const {
    const std::scoped_lock lock(mutex_);
    return requests_;
  }
  // Those that sent commands.
  std::vector<ServerRequest> batches() const {
    std::vector<ServerRequest> found;
    for (const ServerRequest& request : requests()) {
      if (request.name() == "submitCommand") found.push_back(request);
    }
    return found;
  }

 private:
  static std::string decoded(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
      if (text[i] == '%') {
        plain += static_cast<char>(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16));
        i += 2;
      } else {
        plain += text[i] == '+' ? ' ' : text[i];
      }
    }
    return plain;
  }
  static std::string between(const std::string& text, const std::string& begin, const std::string& end) {
    const std::size_t at = text.find(begin);
    if (at == text.npos) return "";
    const std::size_t from = at + begin.size();
    return text.substr(from, text.find(end, from) - from);
  }

  std::string serve(const std::string& text) {
    const ServerRequest request{text.substr(0, text.find(' ')), between(text, " ", " "),
                                between(text, "Bearer: ", "\r\n"), decoded(between(text, "data=", "&"))};
    Respond how;
    {
      const std::scoped_lock lock(mutex_);
      requests_.push_back(request);
      how = respond_;
    }
    const ServerAnswer answer = how ? how(request) : ServerAnswer{"", 404};
    const std::string location = answer.location.empty() ? "" : "Location: " + answer.location + "\r\n";
    return "HTTP/1.1 " + std::to_string(answer.status) + " Status\r\n" + location +
           "Content-Length: " + std::to_string(answer.body.size()) + "\r\n\r\n" + answer.body;
  }

  mutable std::mutex mutex_;
  Respond respond_;
  std::vector<ServerRequest> requests_;
  LocalServer server_{[this](const std::string& request) { return serve(request); }};
};

}  // namespace quav
