#include "client/saves/file_set.h"

#include "client/saves/seal.h"
#include "foundation/files/file_system.h"
#include "foundation/files/save_container.h"

namespace quav {

void FileSet::write(const FileSystem& disk, const std::string& folder, const SavedFiles& files) {
  for (const auto& [name, json] : files) {
    const std::string path = folder + "/" + name, text = sealed(json.ToString());
    const Hash128 hash = Hash128::of(text);
    Hash128& known = written_[path];
    if (known == hash) continue;
    known = {};
    disk.write(path, packSave(std::as_bytes(std::span(text))));
    known = hash;
  }
}

}  // namespace quav
