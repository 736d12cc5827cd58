#include "client/saves/file_set.h"

#include "base/log.h"
#include "base/text.h"
#include "foundation/files/file_system.h"
#include "foundation/files/save_container.h"
#include "json/json_builders.h"
#include "json/json_reader.h"

namespace quav {
namespace {

// Holds all files of a set from before the first of them is written until after the last.
constexpr const char* unfinishedSave = "/unfinished.sav";

void writePacked(const FileSystem& disk, const std::string& path, const std::string& text) {
  disk.write(path, packSave(std::as_bytes(std::span(text))));
}

}  // namespace

void FileSet::write(const FileSystem& disk, const std::string& folder, const Files& files) {
  for (const auto& [name, json] : files) {
    const std::string path = folder + "/" + name, text = json.ToString();
    const std::size_t hash = std::hash<std::string>()(text);
    const auto known = written_.find(path);
    if (known != written_.end() && known->second == hash) continue;
    written_.erase(path);
    writePacked(disk, path, text);
    written_[path] = hash;
  }
}

void FileSet::writeTogether(const FileSystem& disk, const std::string& folder, const Files& files) {
  JsonObjectBuilder all;
  for (const auto& [name, json] : files) all.add(name, json);
  writePacked(disk, folder + unfinishedSave, all.build().ToString());
  write(disk, folder, files);
  disk.deleteFile(folder + unfinishedSave);
}

std::map<std::string, JsonObject> FileSet::finish(const FileSystem& disk, const std::string& folder) {
  std::map<std::string, JsonObject> files;
  try {
    auto packed = disk.read(folder + unfinishedSave);
    if (!packed) return files;
    const JsonObject all = JsonReader(decodeUtf8(unpackSave(std::move(*packed), folder, ""))).readObject();
    for (const std::string& name : all.keySet()) files.emplace(folder + "/" + name, all.getJsonObject(name));
  } catch (const Error&) {
    Log::currentException("an unfinished save, without which the others have to do");
    return {};
  }
  try {
    for (const auto& [path, json] : files) writePacked(disk, path, json.ToString());
  } catch (const Error&) {
    Log::currentException("finishing a save");
    return files;
  }
  disk.deleteFile(folder + unfinishedSave);
  return {};
}

}  // namespace quav
