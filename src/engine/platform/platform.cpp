#include "engine/platform/platform.h"

#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/platform/ads.h"
#include "engine/platform/data_folder.h"
#include "engine/platform/device.h"
#include "engine/platform/dialogs.h"
#include "engine/platform/game_services.h"
#include "engine/platform/links.h"
#include "engine/platform/login_overlay.h"
#include "engine/platform/metrics.h"
#include "engine/platform/notifications.h"
#include "engine/platform/preferences.h"
#include "engine/platform/secure_store.h"
#include "engine/platform/storage.h"
#include "engine/platform/store.h"
#include "engine/platform/support.h"

namespace quav {
namespace {

// Below the folder for data; nowhere when there is none.
std::filesystem::path kept(const EngineOptions& options, const char* name) {
  return options.data.empty() ? std::filesystem::path() : options.data / name;
}

}  // namespace

struct Platform::Services {
  explicit Services(Engine& engine) : engine(engine) {}

  Engine& engine;
  const EngineOptions& options = engine.options();
  DataFolder dataFolder{options.data};  // before anybody reads from it
  ServiceDesk desk{engine};
  Device device = Device::ofThisSystem();
  Storage storage{options.content, options.data};
  SecureStore secureStore{kept(options, "secure")};
  Preferences preferences{kept(options, "preferences.json")};
  bool hasDesktop = options.display == EngineOptions::Display::window;
  Links links{desk, hasDesktop};
  Metrics metrics{engine.clock()};
  Store store{desk, secureStore, engine.clock()};
  Ads ads{desk};
  LoginOverlay loginOverlay{desk, secureStore, kept(options, "support")};
  Notifications notifications{desk, engine.clock(), hasDesktop};
  GameServices gameServices{desk};
  Support support{desk};
  Dialogs dialogs{desk, links};
};

Platform::Platform(Engine& engine) : services_(std::make_unique<Services>(engine)) {}
Platform::~Platform() = default;

Device& Platform::device() { return services_->device; }
Storage& Platform::storage() { return services_->storage; }
SecureStore& Platform::secureStore() { return services_->secureStore; }
Preferences& Platform::preferences() { return services_->preferences; }
Links& Platform::links() { return services_->links; }
Metrics& Platform::metrics() { return services_->metrics; }
Store& Platform::store() { return services_->store; }
Ads& Platform::ads() { return services_->ads; }
LoginOverlay& Platform::loginOverlay() { return services_->loginOverlay; }
Notifications& Platform::notifications() { return services_->notifications; }
GameServices& Platform::gameServices() { return services_->gameServices; }
Support& Platform::support() { return services_->support; }
Dialogs& Platform::dialogs() { return services_->dialogs; }
const ServiceDesk& Platform::desk() const { return services_->desk; }

void Platform::step() {
  services_->desk.step();
  services_->notifications.step();
  services_->preferences.step();
  answerTheDoor();
}

void Platform::answerTheDoor() {
  for (std::string& link : services_->dataFolder.hear()) {
    services_->engine.graphics().comeForward();
    if (!link.empty()) links().arrive(std::move(link));
  }
}

}  // namespace quav
