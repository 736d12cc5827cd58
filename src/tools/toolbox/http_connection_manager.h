#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "tools/toolbox/http_connection.h"

namespace quav {

// Downloads many files, a few at a time. First it asks how long they all are, so that it can tell how far it
// is.
class HttpConnectionManager {
 public:
  enum class ConnectionState {
    Idle,
    Info,
    WaitForDownload,
    Downloading,
    Finished,
    FinishedWithErrors,
    Aborting,
    Aborted
  };

  // Calls for each download that ends, and for each file whose length could not be asked.
  HttpConnectionManager(Engine& engine, int maxConnections,
                        HttpConnection::HttpDoneDelegate doneCallback = {});
  HttpConnectionManager(const HttpConnectionManager&) = delete;

  // Only before the start; gives the connection's id, or 0 when it is too late.
  std::uintptr_t addConnection(std::string url, HttpHeaders postData = {});
  HttpConnection* getConnection(std::uintptr_t id) const;  // or none

  bool HeadersOnly = false;  // waits for another start once all lengths are known
  bool StopOnError = false;  // one failed download ends all that have not begun

  void start();
  void stop();   // the downloads
  void Reset();  // to begin anew when all is over

  ConnectionState State() const { return state_; }
  int ActiveConnections() const;
  int PendingConnections() const { return static_cast<int>(pendingConnections_.size()); }
  int CompletedConnections() const { return static_cast<int>(completedConnections_.size()); }
  int TotalConnection() const { return ActiveConnections() + PendingConnections() + CompletedConnections(); }
  std::int64_t TotalContent() const;  // bytes, as far as servers announce them
  double PercentDone() const;         // of these, from 0 to 1

 private:
  using Connection = std::shared_ptr<HttpConnection>;  // a call may go on with one that has left
  int makeActive(bool fill);
  void HttpConnectionDone(HttpConnection& connection);
  void infoDone(const Connection& connection);
  void downloadDone(const Connection& connection);
  void abortPending();
  std::vector<Connection> all() const;

  Engine& engine_;
  HttpConnection::HttpDoneDelegate doneCallback_;
  ConnectionState state_ = ConnectionState::Idle;
  std::vector<Connection> activeConnections_;  // slots, some of them empty
  std::vector<Connection> pendingConnections_, completedConnections_;
};

}  // namespace quav
