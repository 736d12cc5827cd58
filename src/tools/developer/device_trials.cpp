#include "tools/developer/device_trials.h"

#include "base/log.h"
#include "engine/engine.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene.h"
#include "foundation/settings/project_settings.h"
#include "tools/native/vyk_native.h"

namespace quav {
namespace {

constexpr const char* serverEnabledKey = "ServerSettings.serverEnabled";
constexpr const char* fakeGameCenterKey = "ServerSettings.fakeGameCenter";

bool isSet(const char* key) { return ProjectSettings::UserSettings().getSetting(key, false); }

}  // namespace

bool ServerSettings::serverEnabled() { return isSet(serverEnabledKey); }
bool ServerSettings::fakeGameCenter() { return isSet(fakeGameCenterKey); }
void ServerSettings::setServerEnabled(bool enabled) {
  ProjectSettings::UserSettings().setSetting(serverEnabledKey, enabled);
}
void ServerSettings::setFakeGameCenter(bool fake) {
  ProjectSettings::UserSettings().setSetting(fakeGameCenterKey, fake);
}

void QualityControl::describe(TypeBuilder<QualityControl>& type) {
  type.base<Component>();
  type.fields<&QualityControl::AndroidEnabled_, &QualityControl::PCEnabled_, &QualityControl::MacEnabled_>();
}

void QualityControl::OnCreated() {
  const std::string& system = engine().platform().device().system;
  const bool isUnwanted = (system == "Android" && !AndroidEnabled_) || (system == "Windows" && !PCEnabled_) ||
                          (system == "Darwin" && !MacEnabled_);
  if (isUnwanted) object().destroy();
}

void VykNativeTest::OnStarted() {
  SetTimeFromEngine(static_cast<float>(scene().age()));
  Log::info("Got the value:{}", GetTestValue());
}

}  // namespace quav
