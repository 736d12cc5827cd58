#pragma once

#include <memory>

namespace quav {

class Ads;
class Dialogs;
class Engine;
class GameServices;
class Links;
class LoginOverlay;
class Metrics;
class Notifications;
class Preferences;
class SecureStore;
class ServiceDesk;
class Storage;
class Store;
class Support;
struct Device;

// What the device and its services offer. What a desktop has is real; the rest notes at the desk what was
// asked, and answers as the service's script says.
class Platform {
 public:
  explicit Platform(Engine& engine);
  Platform(const Platform&) = delete;
  ~Platform();

  Device& device();
  Storage& storage();
  SecureStore& secureStore();
  Preferences& preferences();
  Links& links();
  Metrics& metrics();

  Store& store();
  Ads& ads();
  LoginOverlay& loginOverlay();
  Notifications& notifications();
  GameServices& gameServices();
  Support& support();
  Dialogs& dialogs();

  const ServiceDesk& desk() const;

  void step();
  // Somebody has started the game again, perhaps by a link: its window comes forward, and it goes there.
  void answerTheDoor();

 private:
  struct Services;
  std::unique_ptr<Services> services_;
};

}  // namespace quav
