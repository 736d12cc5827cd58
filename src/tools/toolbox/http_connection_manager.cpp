#include "tools/toolbox/http_connection_manager.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "engine/engine.h"

namespace quav {

namespace {

std::uintptr_t idOf(const HttpConnection& connection) {
  return reinterpret_cast<std::uintptr_t>(&connection);
}

bool hasFailed(const std::shared_ptr<HttpConnection>& connection) {
  return connection->Error != HttpConnection::ConnectionError::None;
}

}  // namespace

HttpConnectionManager::HttpConnectionManager(Engine& engine, int maxConnections,
                                             HttpConnection::HttpDoneDelegate doneCallback)
    : engine_(engine),
      doneCallback_(std::move(doneCallback)),
      activeConnections_(static_cast<std::size_t>(maxConnections)) {}

std::uintptr_t HttpConnectionManager::addConnection(std::string url, HttpHeaders postData) {
  if (state_ != ConnectionState::Idle) {
    Log::error("Cannot add connections while the manager is busy.");
    return 0;
  }
  const auto connection = std::make_shared<HttpConnection>(engine_, std::move(url), std::move(postData));
  connection->doneCallback = [this](HttpConnection& done) { HttpConnectionDone(done); };
  pendingConnections_.push_back(connection);
  return idOf(*connection);
}

std::vector<HttpConnectionManager::Connection> HttpConnectionManager::all() const {
  std::vector<Connection> all;
  for (const auto* some : {&activeConnections_, &pendingConnections_, &completedConnections_})
    std::ranges::copy_if(*some, std::back_inserter(all),
                         [](const Connection& each) { return each != nullptr; });
  return all;
}

HttpConnection* HttpConnectionManager::getConnection(std::uintptr_t id) const {
  for (const Connection& connection : all()) {
    if (idOf(*connection) == id) return connection.get();
  }
  return nullptr;
}

int HttpConnectionManager::ActiveConnections() const {
  return static_cast<int>(
      std::ranges::count_if(activeConnections_, [](const Connection& slot) { return slot != nullptr; }));
}

std::int64_t HttpConnectionManager::TotalContent() const {
  std::int64_t total = 0;
  for (const Connection& connection : all()) total += std::max<std::int64_t>(connection->ContentLength, 0);
  return total;
}

double HttpConnectionManager::PercentDone() const {
  const std::int64_t total = TotalContent();
  if (total == 0) return 1;
  std::int64_t read = 0;
  for (const Connection& connection : all()) read += connection->ReadLength;
  return static_cast<double>(read) / static_cast<double>(total);
}

void HttpConnectionManager::start() {
  if (state_ == ConnectionState::WaitForDownload) {
    state_ = ConnectionState::Downloading;
  } else if (state_ == ConnectionState::Idle && !pendingConnections_.empty()) {
    completedConnections_.clear();
    state_ = ConnectionState::Info;
  } else {
    return;
  }
  makeActive(true);
}

void HttpConnectionManager::stop() {
  if (state_ != ConnectionState::Downloading) return;
  state_ = ConnectionState::Aborting;
  for (const Connection& connection : activeConnections_) {
    if (connection) connection->stop();
  }
  abortPending();
}

void HttpConnectionManager::abortPending() {
  for (Connection& connection : std::exchange(pendingConnections_, {})) {
    connection->stop();
    completedConnections_.push_back(std::move(connection));
  }
}

void HttpConnectionManager::Reset() {
  if (state_ != ConnectionState::Finished && state_ != ConnectionState::FinishedWithErrors &&
      state_ != ConnectionState::Aborted)
    return;
  std::ranges::fill(activeConnections_, nullptr);
  pendingConnections_.clear();
  completedConnections_.clear();
  state_ = ConnectionState::Idle;
}

// Starts waiting connections, as many as there is room for or just one, and gives their number.
int HttpConnectionManager::makeActive(bool fill) {
  int started = 0;
  for (Connection& slot : activeConnections_) {
    if (slot) continue;
    const bool isInfo = state_ == ConnectionState::Info;
    const bool isOver =
        pendingConnections_.empty() ||
        (isInfo && pendingConnections_.front()->State == HttpConnection::ConnectionState::Headers);
    if (isOver || (started > 0 && !fill)) break;
    slot = pendingConnections_.front();
    pendingConnections_.erase(pendingConnections_.begin());
    ++started;
    isInfo ? slot->startContentLength() : slot->start();
  }
  return started;
}

void HttpConnectionManager::HttpConnectionDone(HttpConnection& done) {
  const auto slot = std::ranges::find(activeConnections_, &done, &Connection::get);
  if (slot == activeConnections_.end()) return;
  const Connection connection = std::exchange(*slot, nullptr);
  bool isTold = true;
  if (state_ == ConnectionState::Info) {
    infoDone(connection);
    isTold = hasFailed(connection);
  } else {
    completedConnections_.push_back(connection);
    if (state_ == ConnectionState::Downloading)
      downloadDone(connection);
    else if (ActiveConnections() == 0)
      state_ = ConnectionState::Aborted;
  }
  if (const auto callback = doneCallback_; callback && isTold) callback(*connection);
}

void HttpConnectionManager::infoDone(const Connection& connection) {
  if (hasFailed(connection)) {
    Log::warning("Dead with error: {}", nameOf(connection->Error));
    completedConnections_.push_back(connection);
  } else {
    pendingConnections_.push_back(connection);
  }
  const bool isAsked = pendingConnections_.empty() ||
                       pendingConnections_.front()->State == HttpConnection::ConnectionState::Headers;
  if (ActiveConnections() > 0 || !isAsked) {
    makeActive(false);
  } else if (pendingConnections_.empty()) {
    state_ = ConnectionState::FinishedWithErrors;
  } else if (HeadersOnly) {
    state_ = ConnectionState::WaitForDownload;
  } else {
    state_ = ConnectionState::Downloading;
    makeActive(true);
  }
}

void HttpConnectionManager::downloadDone(const Connection& connection) {
  const int started = makeActive(false);
  if (started == 0 && ActiveConnections() == 0) {
    state_ = std::ranges::any_of(completedConnections_, hasFailed) ? ConnectionState::FinishedWithErrors
                                                                   : ConnectionState::Finished;
  } else if (hasFailed(connection) && StopOnError) {
    abortPending();
  }
}

}  // namespace quav
