#include "model/player/notification_port.h"

namespace quav {
namespace {

std::shared_ptr<NotificationPort>& installed() {
  static std::shared_ptr<NotificationPort> port = std::make_shared<NotificationPort>();
  return port;
}

}  // namespace

NotificationPort& NotificationPort::current() { return *installed(); }
void NotificationPort::install(std::shared_ptr<NotificationPort> port) {
  installed() = port ? std::move(port) : std::make_shared<NotificationPort>();
}

}  // namespace quav
