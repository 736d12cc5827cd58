#include "client/saves/whole_saves.h"

#include "base/error.h"
#include "base/text.h"
#include "client/saves/seal.h"
#include "foundation/files/file_system.h"
#include "foundation/files/save_container.h"
#include "json/json_builders.h"
#include "json/json_reader.h"

namespace quav {

void WholeSaves::write(const FileSystem& disk, const std::string& folder, int number,
                       const SavedFiles& save) {
  JsonObjectBuilder all;
  for (const auto& [name, json] : save) all.add(name, json);
  const std::string text = sealed(all.build().ToString());
  disk.write(files.path(folder, number), packSave(std::as_bytes(std::span(text))));
}

SavedFiles WholeSaves::read(const FileSystem& disk, const std::string& path) {
  auto packed = disk.read(path);
  if (!packed) throw NotFoundError("there is no " + path);
  const std::string text = decodeUtf8(unpackSave(std::move(*packed), "", ""));
  const bool isFormer = path.ends_with(former);
  if (!isFormer && sealOf(text) != Seal::good) throw FormatError(path + " is damaged");
  const JsonObject all = JsonReader(text).readObject();
  SavedFiles save;
  for (const std::string& name : all.keySet()) save.emplace_back(name, all.getJsonObject(name));
  return save;
}

int WholeSaves::removeOld(const FileSystem& disk, const std::string& folder) {
  disk.deleteFile(folder + former);
  const auto all = files.numbers(disk, folder);
  const int first = all.empty() ? 0 : all[all.size() < 2 ? 0 : all.size() - 2];
  files.removeBefore(disk, folder, first);
  return first;
}

}  // namespace quav
