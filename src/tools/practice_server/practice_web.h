#pragma once

#include <memory>
#include <string>

namespace quav {

class Engine;
class PracticeServer;

// Brings requests from the web to a practice server, and its answers back. Requests arrive on other threads
// and are answered in the frames of the engine. Nobody outside this machine can send any.
class PracticeWeb {
 public:
  // On port 0 it takes any that is free. Throws Error when the port is taken.
  PracticeWeb(Engine& engine, PracticeServer& server, int port);
  ~PracticeWeb();

  const std::string& address() const { return address_; }

 private:
  struct Listener;
  std::string address_;
  std::unique_ptr<Listener> listener_;
  std::shared_ptr<void> here_ = std::make_shared<char>();  // for what runs in a later frame
};

}  // namespace quav
