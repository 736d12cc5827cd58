#include "app/desktop_entry.h"

#include <fmt/format.h>

#include <span>
#include <string>

#include "base/error.h"
#include "engine/assets/files.h"
#include "engine/platform/programs.h"

namespace quav {
namespace {

// As one word of a command: first for who runs it, then for who reads the file. Where no desktop opens links,
// `xdg-open` does, and takes quotes for a part of the name; so there are none where nothing asks for them.
std::string wordFor(const std::filesystem::path& program) {
  std::string word;
  const bool isPlain = program.string().find_first_of(" \"'\\><~|&;$*?#()`") == std::string::npos;
  for (const char letter : program.string()) {
    if (static_cast<unsigned char>(letter) < ' ') throw Error("no desktop can start a program from there");
    if (letter == '%') word += '%';
    if (letter == '\\') word += "\\\\\\";
    if (letter == '"' || letter == '`' || letter == '$') word += "\\\\";
    word += letter;
  }
  return isPlain ? word : '"' + word + '"';
}

}  // namespace

DesktopEntry::DesktopEntry(const std::filesystem::path& dataHome)
    : file_(dataHome / "applications/quav.desktop") {
  if (dataHome.empty()) throw Error("nobody knows where this user keeps data: HOME is not set");
}

void DesktopEntry::write(const std::filesystem::path& programFolder) const {
  const std::string entry =
      fmt::format(R"([Desktop Entry]
Type=Application
Name=Quav
Comment=Breed monsters that sing
Comment[de]=Züchte Monster, die singen
Exec={} %u
Icon={}
Categories=Game;Simulation;
MimeType=x-scheme-handler/vyk;
)",
                  wordFor(programFolder / "quav"), (programFolder / "quav.svg").string());
  writeFile(file_, std::as_bytes(std::span(entry)));
  if (!runQuietly({"update-desktop-database", file_.parent_path()}))
    throw Error("the game stands in the menu, but links open it only with the package desktop-file-utils");
}

void DesktopEntry::remove() const {
  std::filesystem::remove(file_);
  runQuietly({"update-desktop-database", file_.parent_path()});
}

}  // namespace quav
