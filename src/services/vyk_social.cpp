#include "services/vyk_social.h"

#include "base/log.h"
#include "base/text.h"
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

std::string unscramble(std::string_view text) {
  const std::vector<std::byte> bytes = Utils::ToBytesFromBase64(text);
  if (bytes.size() % 2 != 0) throw FormatError("half of a letter is missing");
  std::u16string units;
  for (std::size_t i = 0; i < bytes.size(); i += 2)
    units += static_cast<char16_t>(std::to_integer<int>(bytes[i]) | std::to_integer<int>(bytes[i + 1]) << 8);
  return VykSocial::XORencrypt(fromUtf16(units));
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
  std::string text;
  try {
    text = VFS::LoadStringFromFile(packName, "", fileName).value_or("");
    return text.empty() || text.starts_with('{') ? text : unscramble(text);
  } catch (const std::exception& failure) {
    GameServerState::Instance().SendMetricEvent("file_load_fail",
                                                {{"filename", fileName}, {"exception", failure.what()}});
    return text;
  }
}

std::string VykSocial::XORencrypt(std::string_view text) {
  constexpr std::u16string_view key = u"TIDE7SONG4";
  std::u16string units = toUtf16(text);
  for (std::size_t i = 0; i < units.size(); ++i) units[i] ^= key[i % key.size()];
  return fromUtf16(units);
}

bool VykSocial::takeIAPWarning() {
  if (std::exchange(*isWarned(), true)) return false;
  setupFileSystem(PACK_NAME);
  if (LoadFile(PACK_NAME, settingsFile) == "1") return false;
  SaveFile(PACK_NAME, settingsFile, "1");
  return true;
}

}  // namespace quav
