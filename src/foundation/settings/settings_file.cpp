#include "foundation/settings/settings_file.h"

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/assets/plain_assets.h"
#include "engine/engine.h"

namespace quav {

void readSettingsFile(const std::string& name, const std::function<void(const Value&, FieldContext&)>& read) {
  if (!Engine::exists()) return;
  Assets& assets = Engine::current().assets();
  const std::string path = "settings/" + name;
  // Every such file may be absent, which is nothing to log.
  const auto bundle = assets.bundle("settings");
  if (!bundle || !bundle->contains(path, typeOf<DataAsset>())) return;
  try {
    if (const auto file = bundle->load<DataAsset>(path)) read(file->value(), assets);
  } catch (...) {
    Log::currentException(path);
  }
}

}  // namespace quav
