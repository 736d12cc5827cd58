#include "foundation/files/secure_storage.h"

#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/secure_store.h"
#include "foundation/log/output.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

SecureStore& store() { return Engine::current().platform().secureStore(); }

}  // namespace

bool SecureStorage::hasProperties(const std::string& name) {
  const auto entry = store().get(name);
  if (entry.state != SecureStore::State::found) return entry.state == SecureStore::State::unreadable;
  return !entry.text.empty() && entry.text != "{}";
}

std::optional<SecureStorage::Properties> SecureStorage::getProperties(const std::string& name) {
  const auto entry = store().get(name);
  Properties properties;
  if (entry.state != SecureStore::State::unreadable && entry.text.empty()) return properties;
  if (const Value stored = JsonSerializer::Decode(entry.text); stored.isTable()) {
    for (const auto& [key, value] : stored.table()) properties[key] = value.text();
    return properties;
  }
  Output::LogError(SECURE, "Unable to decode properties for: {}", name);
  return std::nullopt;
}

bool SecureStorage::setProperties(const std::string& name, const Properties& properties) {
  if (properties.empty()) return removeProperties(name), true;
  Table table;
  for (const auto& [key, value] : properties) table[key] = value;
  return store().set(name, JsonSerializer::Encode(table).value());
}

void SecureStorage::removeProperties(const std::string& name) { store().remove(name); }

}  // namespace quav
