#include "client/local/permission_manager.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "model/ports/login_port.h"

namespace quav {
namespace {

constexpr std::string_view allKeys[] = {PermissionManager::currencyKey,  PermissionManager::displayNameKey,
                                        PermissionManager::friendsKey,   PermissionManager::marketPlaceKey,
                                        PermissionManager::offerwallKey, PermissionManager::messagesKey,
                                        PermissionManager::skyshipKey};

}  // namespace

PermissionManager& PermissionManager::Instance() { return GameServerState::Instance().local->permissions; }

bool PermissionManager::hasPermission(std::string_view permissionName) {
  if (!LoginPort::current().IsChild()) return true;
  if (const bool* granted = permissions_.find(permissionName)) return *granted;
  Log::info("Permission does not exist");
  setDefault();
  return false;
}

void PermissionManager::setPermission(std::string_view permissionName, bool granted) {
  if (!permissions_.find(permissionName)) Log::error("Permission does not exist");
  if (!exist()) return;
  permissions_[permissionName] = granted;
  Changed();
}

void PermissionManager::loadDataFromFile(const JsonObject& json) {
  permissions_.clear();
  for (const std::string_view key : allKeys) {
    const Value& stored = json.peek(key);
    permissions_[key] = stored.kind() == Value::Kind::boolean && stored.boolean();
  }
}

JsonObject PermissionManager::toJson() const {
  Table table;
  for (const std::string_view key : allKeys) {
    const bool* granted = permissions_.find(key);
    table[std::string(key)] = granted && *granted;
  }
  return JsonObject(std::move(table));
}

void PermissionManager::setDefault() { loadDataFromFile(JsonObject(Table())); }

}  // namespace quav
