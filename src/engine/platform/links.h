#pragma once

#include <string>

#include "engine/platform/service_desk.h"

namespace quav {

// Addresses that lead out of the game, and those that lead into it.
class Links {
 public:
  // Without a real browser the addresses are only noted.
  Links(ServiceDesk& desk, bool hasBrowser) : desk_(desk), hasBrowser_(hasBrowser) {}

  // Shows a web page or a mail to write. Refuses, with false, whatever else a text from a server may name.
  bool open(const std::string& address);

  // For the player to tell somebody: a mail that only lacks whom it is for.
  bool share(const std::string& text);

  // Somebody followed a link into the game. The receiver, a scene object, gets it by its operation
  // "parseAndHandleUrl": as soon as there is one, since a link may be what starts the game.
  void arrive(std::string address);
  void setReceiver(std::string objectName) { receiver_ = std::move(objectName); }

 private:
  ServiceDesk& desk_;
  bool hasBrowser_;
  std::string receiver_;
};

}  // namespace quav
