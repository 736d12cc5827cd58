#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "engine/http/http.h"
#include "engine/scene/routine.h"

namespace quav {

class Engine;

struct HttpConnection {
  explicit HttpConnection(HttpRequest request) : request(std::move(request)) {}

  HttpRequest request;
  std::int64_t contentLength = 0;  // as the server announces it; 0 while nobody knows
  std::optional<HttpCall> call;    // its download, once that has begun
  HttpAnswer answer;               // of the download, or of asking for the length when that failed
  bool isDone = false, isAborted = false;
};

// Downloads many files, a few at a time. First it asks how long they all are, so that it can tell how far it
// is.
class HttpConnectionManager {
 public:
  enum class State { Idle, Info, WaitForDownload, Downloading, Finished, FinishedWithErrors, Aborted };

  HttpConnectionManager(Engine& engine, int maxConnections)
      : engine_(engine), maxConnections_(maxConnections) {}
  HttpConnectionManager(const HttpConnectionManager&) = delete;
  ~HttpConnectionManager();

  std::size_t addConnection(HttpRequest request);  // its place; throws ArgumentError after the start
  const std::vector<HttpConnection>& connections() const { return connections_; }

  bool headersOnly = false;  // waits for another start once all lengths are known
  bool stopOnError = false;  // one that failed ends all that have not begun

  void start();
  void stop();
  State state() const { return state_; }
  double fractionDone() const;  // of all bytes that servers have announced

 private:
  using Step = Routine<> (HttpConnectionManager::*)(HttpConnection&);
  Routine<> run();
  Routine<> forAll(Step step);
  Routine<> work(Step step);
  Routine<> askLength(HttpConnection& connection);
  Routine<> download(HttpConnection& connection);

  Engine& engine_;
  int maxConnections_;
  std::vector<HttpConnection> connections_;
  std::size_t next_ = 0;
  RoutineHandle run_;
  std::vector<RoutineHandle> slots_;
  State state_ = State::Idle;
  bool isStopped_ = false;
};

}  // namespace quav
