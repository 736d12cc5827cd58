#pragma once

#include <string>
#include <string_view>

namespace quav {

// Save packs: small texts that belong to this device and not to a player, each pack in a folder of its own.
struct VykSocial {
  static constexpr const char* PACK_NAME = "vykSocial";

  static void setupFileSystem(const std::string& packName);  // before anything else is done with the pack
  // What fails is logged; the reader gets "" as for a file that is not there.
  static void SaveFile(const std::string& packName, const std::string& fileName, std::string_view data);
  // A text that does not begin with "{" may be scrambled, as some that come with a device are.
  static std::string LoadFile(const std::string& packName, const std::string& fileName);
  // Against curious eyes only. Twice gives the text back.
  static std::string XORencrypt(std::string_view text);

  // Whether the player is to be told now that some things cost real money: once on each device.
  static bool takeIAPWarning();
};

}  // namespace quav
