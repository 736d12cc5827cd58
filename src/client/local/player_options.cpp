#include "client/local/player_options.h"

#include <algorithm>
#include <optional>

#include "base/containers.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "model/catalogue/db_ref.h"
#include "model/catalogue/entities/entity_static.h"

namespace quav {
namespace {

// Older files have the decimal point of the player's language.
std::optional<float> coordinate(const JsonObject& camera, const char* name) {
  if (!camera.containsKey(name)) return {};
  std::string text = camera.getString(name).value_or("");
  std::ranges::replace(text, ',', '.');
  return readNumber<float>(text);
}

}  // namespace

PlayerOptions& playerOptions() { return GameServerState::Instance().local->playerOptions; }

void PlayerOptions::jsonKeys(JsonKeys& json) {
  json.key("mute_ambience", muteAmbience, muteAmbience);
  json.key("push_notifications", pushNotificationsEnabled, pushNotificationsEnabled);
  json.key("field_of_view", fieldOfView, fieldOfView);
  json.key("remove_obstacle_confirmation", removeObstacleConfirmation, removeObstacleConfirmation);
  json.key("contextbar_state", contextBarOpen, true);
  json.key("decoration_hint", decorationHintAcknowledged, decorationHintAcknowledged);
  cameraKeys(json);
  std::vector<std::int32_t> newIds;
  for (const EntityStatic* entry : newEntities) newIds.push_back(entry->getDatabaseID());
  json.key("new_entities", newIds, newIds);
  newEntities.clear();
  for (const std::int32_t id : newIds) {
    if (const auto* entry = findDefinition<EntityStatic>(id)) newEntities.push_back(entry);
  }
  json.key("uncelebrated_levels", uncelebratedLevels, uncelebratedLevels);
  json.key("rate", rateGame, rateGame);
  notificationKeys(json);
}

void PlayerOptions::RateGameInfo::jsonKeys(JsonKeys& json) {
  json.key("revision", revision);
  json.key("level", level);
}

void PlayerOptions::cameraKeys(JsonKeys& json) {
  constexpr const char* camerasKey = "camera_settings";
  if (json.writing()) {
    JsonObjectBuilder cameras;
    for (const auto& [islandId, camera] : cameraSettings) {
      cameras.add(std::to_string(islandId), JsonObjectBuilder()
                                                .add("x", fmt::format("{}", camera.position.x))
                                                .add("y", fmt::format("{}", camera.position.y))
                                                .add("z", fmt::format("{}", camera.position.z))
                                                .add("zoom", fmt::format("{}", camera.zoom)));
    }
    json.writing()->add(camerasKey, cameras);
  } else if (json.reading()->containsKey(camerasKey)) {
    const JsonObject cameras = json.reading()->getJsonObject(camerasKey);
    for (const std::string& name : cameras.keySet()) {
      const JsonObject camera = cameras.getJsonObject(name);
      const auto islandId = readNumber<std::int32_t>(name);
      const auto x = coordinate(camera, "x"), y = coordinate(camera, "y"), z = coordinate(camera, "z"),
                 zoom = coordinate(camera, "zoom");
      if (islandId && x && y && z && zoom) cameraSettings[*islandId] = {{*x, *y, *z}, *zoom};
    }
  }
}

// --- notifications

void PlayerOptions::notificationKeys(JsonKeys& json) {
  constexpr const char *preferencesKey = "notification_prefs", *unwantedKey = "false_notification_prefs";
  if (json.writing()) {
    JsonArrayBuilder unwanted;
    for (const char* key : NotificationKeys) {
      if (!GetPref(key)) unwanted.add(key);
    }
    json.writing()->add(preferencesKey, JsonObjectBuilder().add(unwantedKey, unwanted));
  } else if (json.reading()->containsKey(preferencesKey)) {
    const JsonObject preferences = json.reading()->getJsonObject(preferencesKey);
    unwantedNotifications.clear();
    if (!preferences.containsKey(unwantedKey)) return;
    for (std::string& key : fromJson<std::vector<std::string>>(preferences.get(unwantedKey))) {
      unwantedNotifications.insert(std::move(key));
    }
  }
}

void PlayerOptions::SetPref(const std::string& key, bool enabled) {
  if (enabled) {
    unwantedNotifications.erase(key);
  } else {
    unwantedNotifications.insert(key);
  }
  OnNotificationPrefsUpdated(key, enabled);
  Save();
}

// --- new entries

void PlayerOptions::SetEntityNew(const EntityStatic& entry, bool isNew) {
  const EntityType type = entry.getType();
  const bool canBeNew =
      type == EntityType::MONSTER || type == EntityType::STRUCTURE || type == EntityType::DECORATION;
  const auto found = std::ranges::find(newEntities, &entry);
  const bool wasNew = found != newEntities.end();
  if (wasNew == (isNew && canBeNew)) return;
  if (wasNew) {
    newEntities.erase(found);
  } else {
    newEntities.push_back(&entry);
  }
  NewEntitesChanged();
  Save();
}

// --- levels

void PlayerOptions::SetUncelebrated(std::int32_t level, bool waits) {
  if (contains(uncelebratedLevels, level) == waits) return;
  if (waits) {
    uncelebratedLevels.push_back(level);
  } else {
    std::erase(uncelebratedLevels, level);
  }
  Save();
}

// --- cameras

CameraSettings PlayerOptions::getIslandCameraSettings(std::int32_t islandId) const {
  const auto found = cameraSettings.find(islandId);
  return found == cameraSettings.end() ? CameraSettings() : found->second;
}

void PlayerOptions::setIslandCameraSettings(std::int32_t islandId, const CameraSettings& settings) {
  cameraSettings[islandId] = settings;
  Save();
}

}  // namespace quav
