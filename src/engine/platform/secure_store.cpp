#include "engine/platform/secure_store.h"

#include <span>

#include "base/error.h"
#include "base/log.h"
#include "engine/assets/files.h"
#include "engine/assets/hash128.h"

namespace quav {

SecureStore::Entry SecureStore::get(const std::string& name) const {
  if (folder_.empty()) {
    const auto found = unkept_.find(name);
    return found == unkept_.end() ? Entry{} : Entry{State::found, found->second};
  }
  std::error_code failure;
  if (std::filesystem::status(file(name), failure).type() == std::filesystem::file_type::not_found) return {};
  try {
    const auto bytes = readFile(file(name));
    return {State::found, std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size())};
  } catch (const Error& error) {
    Log::error("The secure store: {}", error.what());
    return {State::unreadable};
  }
}

bool SecureStore::set(const std::string& name, std::string_view text) {
  if (folder_.empty()) {
    unkept_[name] = text;
    return true;
  }
  // The folder is closed first, so that nobody can look in while the file is written.
  using std::filesystem::perms;
  std::error_code failure;
  try {
    if (!makePrivateFolder(folder_)) throw Error(folder_.string() + " cannot be closed to others");
    writeFile(file(name), std::as_bytes(std::span(text)));
    std::filesystem::permissions(file(name), perms::owner_read | perms::owner_write, failure);
    return !failure;
  } catch (const Error& error) {
    Log::error("The secure store: {}", error.what());
    return false;
  }
}

bool SecureStore::remove(const std::string& name) {
  if (folder_.empty()) return unkept_.erase(name) > 0;
  std::error_code failure;
  return std::filesystem::remove(file(name), failure);
}

bool SecureStore::setAside(const std::string& name) {
  if (folder_.empty()) return remove(name);
  std::filesystem::path place = file(name);
  std::error_code failure;
  do {
    place += ".aside";
  } while (std::filesystem::exists(place, failure));
  std::filesystem::rename(file(name), place, failure);
  if (failure) Log::error("The secure store: {}", failure.message());
  return !failure;
}

// Names may hold anything, an account's address too, so that they are no file names.
std::filesystem::path SecureStore::file(std::string_view name) const {
  return folder_ / Hash128::of(name).text();
}

}  // namespace quav
