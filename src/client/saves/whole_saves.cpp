#include "client/saves/whole_saves.h"

#include "base/error.h"
#include "base/text.h"
#include "engine/assets/hash128.h"
#include "foundation/files/file_system.h"
#include "foundation/files/save_container.h"
#include "json/json_builders.h"
#include "json/json_reader.h"

namespace quav {

// One line, and its hash on the next: a single wrong bit may still make good JSON.
void WholeSaves::write(const FileSystem& disk, const std::string& folder, int number,
                       const SavedFiles& save) {
  JsonObjectBuilder all;
  for (const auto& [name, json] : save) all.add(name, json);
  std::string text = all.build().ToString();
  text += '\n' + Hash128::of(text).text();
  disk.write(files.path(folder, number), packSave(std::as_bytes(std::span(text))));
}

SavedFiles WholeSaves::read(const FileSystem& disk, const std::string& path) {
  auto packed = disk.read(path);
  if (!packed) throw NotFoundError("there is no " + path);
  const std::string text = decodeUtf8(unpackSave(std::move(*packed), "", ""));
  const std::string whole = text.substr(0, text.find('\n'));
  const bool isFormer = path.ends_with(former);
  if (!isFormer && text != whole + '\n' + Hash128::of(whole).text()) throw FormatError(path + " is damaged");
  const JsonObject all = JsonReader(whole).readObject();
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
