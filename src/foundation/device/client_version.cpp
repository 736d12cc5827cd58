#include "foundation/device/client_version.h"

#include "base/type.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "foundation/settings/settings_file.h"
#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

struct VersionFile {
  std::int32_t revision = 0;
  std::string hash;

  static void describe(TypeBuilder<VersionFile>& type) {
    type.fields<&VersionFile::revision, &VersionFile::hash>();
  }
};

const VersionFile& versionFile() {
  struct Read {
    VersionFile file = readSettingsFile<VersionFile>("version").value_or(VersionFile());
  };
  static auto& read = *new PerEngine<Read>;
  return read->file;
}

const Device& device() { return Engine::current().platform().device(); }

}  // namespace

std::int32_t ClientVersion::Revision() { return versionFile().revision; }
const std::string& ClientVersion::Hash() { return versionFile().hash; }

const std::string& ClientVersion::GetClientVersionString() { return device().appVersion; }
std::string ClientVersion::GetClientBuild() { return std::to_string(device().appBuild); }

}  // namespace quav
