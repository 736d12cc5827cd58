#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <mutex>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace quav {

// A web server on a free port of this machine. For each request it writes what `respond` gives for it, byte
// by byte, and closes the connection. `respond` runs on threads of the server.
class LocalServer {
 public:
  using Respond = std::function<std::string(const std::string& request)>;

  explicit LocalServer(Respond respond) : respond_(std::move(respond)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener_, plain, size) != 0 || listen(listener_, 256) != 0 ||
        getsockname(listener_, plain, &size) != 0) {
      throw std::runtime_error("no local server");
    }
    port_ = ntohs(address.sin_port);
    acceptor_ = std::thread([this] { accept(); });
  }
  ~LocalServer() {
    shutdown(listener_, SHUT_RDWR);
    acceptor_.join();
    {
      const std::scoped_lock lock(mutex_);
      for (const int connection : connections_) shutdown(connection, SHUT_RDWR);
    }
    for (std::thread& server : servers_) server.join();
    for (const int connection : connections_) close(connection);
    close(listener_);
  }

  std::string url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port_) + path;
  }

 private:
  void accept() {
    for (int connection; (connection = ::accept(listener_, nullptr, nullptr)) >= 0;) {
      const std::scoped_lock lock(mutex_);
      connections_.push_back(connection);
      servers_.emplace_back([this, connection] { serve(connection); });
    }
  }

  void serve(int connection) {
    const std::string answer = respond_(readRequest(connection));
    send(connection, answer.data(), answer.size(), MSG_NOSIGNAL);
    shutdown(connection, SHUT_RDWR);
  }

  static std::string readRequest(int connection) {
    std::string request;
    std::size_t whole = std::string::npos;
    char part[4096];
    while (request.size() < whole) {
      const ssize_t size = recv(connection, part, sizeof part, 0);
      if (size <= 0) break;
      request.append(part, static_cast<std::size_t>(size));
      const std::size_t body = request.find("\r\n\r\n");
      if (body == std::string::npos) continue;
      const std::size_t length = request.find("Content-Length: ");
      whole = body + 4 + (length < body ? std::stoul(request.substr(length + 16)) : 0);
    }
    return request;
  }

  Respond respond_;
  int listener_ = socket(AF_INET, SOCK_STREAM, 0);
  int port_ = 0;
  std::thread acceptor_;
  std::mutex mutex_;
  std::vector<int> connections_;
  std::vector<std::thread> servers_;
};

}  // namespace quav
