#include "services/vyk_social.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "foundation/files/vfs.h"
#include "foundation/singletons/per_engine.h"
#include "foundation/util/utils.h"

namespace quav {
namespace {

constexpr const char* settingsFile = "settings";  // "1" once the player has been warned

// Also for a device that can keep nothing.
PerEngine<bool>& isWarned() {
  static auto& isWarned = *new PerEngine<bool>;
  return isWarned;
}

}  // namespace

void VykSocial::setupFileSystem(const std::string& packName) {
  if (packName.empty()) return;
  auto files = VFS::GetFileSystem(packName);
  if (!files) VFS::AddFileSystem(packName, files = std::make_shared<FileSystem>());
  const RawFileSystemDriver driver(Utils::GetSavePath(packName, false, false));
  if (!files->contains(driver)) files->addDriver(driver);
}

void VykSocial::SaveFile(const std::string& packName, const std::string& fileName, std::string_view data) {
  std::string error;
  if (!VFS::SaveStringToFile(packName, "", fileName, data, &error))
    Log::error("Error saving VykSocial\n{}", error);
}

std::string VykSocial::LoadFile(const std::string& packName, const std::string& fileName) {
  try {
    return VFS::LoadStringFromFile(packName, "", fileName).value_or("");
  } catch (const std::exception& failure) {
    GameServerState::Instance().SendMetricEvent("file_load_fail",
                                                {{"filename", fileName}, {"exception", failure.what()}});
    return "";
  }
}

bool VykSocial::takeIAPWarning() {
  if (std::exchange(*isWarned(), true)) return false;
  setupFileSystem(PACK_NAME);
  if (LoadFile(PACK_NAME, settingsFile) == "1") return false;
  SaveFile(PACK_NAME, settingsFile, "1");
  return true;
}

}  // namespace quav
