#pragma once

#include <string_view>

#include "base/event.h"
#include "base/ordered_map.h"
#include "json/json_object.h"

namespace quav {

// What a child account may use. Each feature shows its notice once: reading it grants the permission, which
// is kept with the player. Adults may use everything.
class PermissionManager {
 public:
  static constexpr std::string_view currencyKey = "currency", displayNameKey = "displayName",
                                    friendsKey = "friends", marketPlaceKey = "marketPlace",
                                    offerwallKey = "offerwall", messagesKey = "messages",
                                    skyshipKey = "skyship";

  static PermissionManager& Instance();  // of the game that runs

  bool hasPermission(std::string_view permissionName);
  void setPermission(std::string_view permissionName, bool granted);

  // --- "permission.sav"
  void loadDataFromFile(const JsonObject& json);  // what is missing or no boolean is not permitted
  JsonObject toJson() const;
  void setDefault();
  bool exist() const { return !permissions_.empty(); }

  Event<> Changed;

 private:
  OrderedMap<std::string, bool> permissions_;  // none before a player is loaded
};

}  // namespace quav
