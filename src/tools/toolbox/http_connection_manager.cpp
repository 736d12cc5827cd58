#include "tools/toolbox/http_connection_manager.h"

#include <algorithm>

#include "base/log.h"
#include "base/numbers.h"
#include "engine/engine.h"

namespace quav {

HttpConnectionManager::~HttpConnectionManager() {
  stop();
  run_.stop();
  for (RoutineHandle& slot : slots_) slot.stop();
}

std::size_t HttpConnectionManager::addConnection(HttpRequest request) {
  if (state_ != State::Idle) throw ArgumentError("Cannot add connections while the manager is busy.");
  connections_.emplace_back(std::move(request));
  return connections_.size() - 1;
}

void HttpConnectionManager::start() {
  if (state_ != State::Idle && state_ != State::WaitForDownload) return;
  run_ = engine_.routines().start(run());
}

void HttpConnectionManager::stop() {
  isStopped_ = true;
  for (HttpConnection& connection : connections_) {
    if (connection.isDone) continue;
    connection.isAborted = true;
    if (connection.call) connection.call->cancel();
  }
  if (state_ == State::WaitForDownload) state_ = State::Aborted;
}

double HttpConnectionManager::fractionDone() const {
  double all = 0, come = 0;
  for (const HttpConnection& connection : connections_) {
    const auto length = static_cast<double>(connection.contentLength);
    all += length;
    if (connection.call) come += length * connection.call->progress();
  }
  return all > 0 ? come / all : 1;
}

Routine<> HttpConnectionManager::run() {
  if (state_ == State::Idle) {
    state_ = State::Info;
    co_await forAll(&HttpConnectionManager::askLength);
    if (headersOnly && !isStopped_) {
      state_ = State::WaitForDownload;
      co_return;
    }
  }
  state_ = State::Downloading;
  co_await forAll(&HttpConnectionManager::download);
  const auto isGood = [](const HttpConnection& connection) { return connection.answer.isSuccess(); };
  state_ = isStopped_                                  ? State::Aborted
           : std::ranges::all_of(connections_, isGood) ? State::Finished
                                                       : State::FinishedWithErrors;
}

Routine<> HttpConnectionManager::forAll(Step step) {
  next_ = 0;
  slots_.clear();
  for (int i = 0; i < maxConnections_; ++i) slots_.push_back(engine_.routines().start(work(step)));
  for (const RoutineHandle& slot : slots_) co_await slot;
}

Routine<> HttpConnectionManager::work(Step step) {
  while (next_ < connections_.size()) {
    HttpConnection& connection = connections_[next_++];
    if (!connection.isDone && !connection.isAborted) co_await (this->*step)(connection);
  }
}

Routine<> HttpConnectionManager::askLength(HttpConnection& connection) {
  HttpRequest question("HEAD", connection.request.url);
  question.headers = connection.request.headers;
  const HttpAnswer answer = co_await engine_.http().send(std::move(question));
  constexpr int notAllowed = 405;  // some servers only answer the whole request
  if (!answer.isSuccess() && answer.status != notAllowed) {
    connection.answer = answer;
    connection.isDone = true;
    Log::warning("{} cannot be downloaded: {} {}", connection.request.url, answer.status, answer.error);
  } else if (const std::string* length = answer.header("Content-Length"); length && answer.isSuccess()) {
    connection.contentLength = std::max<std::int64_t>(readNumber<std::int64_t>(*length).value_or(0), 0);
  }
}

Routine<> HttpConnectionManager::download(HttpConnection& connection) {
  connection.call = engine_.http().send(connection.request);
  connection.answer = co_await *connection.call;
  connection.isDone = true;
  if (connection.answer.isSuccess() || connection.isAborted) co_return;
  Log::warning("{} cannot be downloaded: {} {}", connection.request.url, connection.answer.status,
               connection.answer.error);
  if (!stopOnError) co_return;
  for (std::size_t i = next_; i < connections_.size(); ++i) connections_[i].isAborted = true;
}

}  // namespace quav
