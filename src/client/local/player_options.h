#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "model/catalogue/entities/entity_type.h"
#include "model/json_keys.h"

namespace quav {

class EntityStatic;

// Where the camera was on an island.
struct CameraSettings {
  Vec3 position{0};  // the point on the ground that it looked at
  float zoom = 0;    // 0: nothing was kept
};

// What the player has set on this device, and small things that the screens remember. No server hears of it.
class PlayerOptions {
 public:
  void jsonKeys(JsonKeys& json);

  // --- settings; read the members below, and change them with these
  void SetMuteAmbience(bool mute) { change(muteAmbience, mute); }
  void SetPushNotificationsEnabled(bool enabled) { change(pushNotificationsEnabled, enabled); }
  void SetFieldOfView(std::int32_t degrees) { change(fieldOfView, degrees); }
  void SetRemoveObstacleConfirmation(bool asks) { change(removeObstacleConfirmation, asks); }
  void SetDecorationHintAcknowledged(bool seen) { change(decorationHintAcknowledged, seen); }
  void SetContextBarState(bool open) { change(contextBarOpen, open); }

  // --- which kinds of notification the player wants: all until told otherwise
  static constexpr std::array NotificationKeys{"CRAFTING_COMPLETE",   "BREEDING_HATCHING_COMPLETE",
                                               "MONSTER_WANTS_OWNED", "UPGRADE_COMPLETE",
                                               "TELEPORT_COMPLETE",   "CAVE_COMPLETE",
                                               "RIFT_COMPLETE"};
  bool GetPref(const std::string& key) const { return !unwantedNotifications.contains(key); }
  void SetPref(const std::string& key, bool enabled);
  Event<const std::string&, bool> OnNotificationPrefsUpdated;

  // --- what a new level or an update has brought to the shop, and nobody has placed yet
  void SetEntityNew(const EntityStatic& entry, bool isNew);
  Event<> NewEntitesChanged;

  // --- new levels whose celebration waits, or was not seen to its end: the next start goes on with them
  void SetUncelebrated(std::int32_t level, bool waits);
  std::vector<std::int32_t> uncelebratedLevels;

  // --- cameras, by island
  CameraSettings getIslandCameraSettings(std::int32_t islandId) const;
  void setIslandCameraSettings(std::int32_t islandId, const CameraSettings& settings);

  void Save() const { Changed(); }  // after a change that nothing above has made
  Event<> Changed;                  // the device is to keep it

  bool muteAmbience = false;
  bool pushNotificationsEnabled = true;
  std::int32_t fieldOfView = 10;  // in degrees
  bool removeObstacleConfirmation = true;
  bool contextBarOpen = true;
  bool decorationHintAcknowledged = false;
  EntityType lastViewedEntityType = EntityType::MONSTER;  // not kept
  bool offersCheats = false;                              // once the developer view was open; nor this
  std::vector<const EntityStatic*> newEntities;

  // When the player went to rate the game; 0 for never.
  struct RateGameInfo {
    void jsonKeys(JsonKeys& json);
    std::int32_t revision = 0;  // of the client
    std::int32_t level = 0;
  } rateGame;

 private:
  template <class T>
  void change(T& setting, T value) {
    if (setting == value) return;
    setting = value;
    Save();
  }
  void notificationKeys(JsonKeys& json);
  void cameraKeys(JsonKeys& json);

  std::set<std::string> unwantedNotifications;
  std::map<std::int32_t, CameraSettings> cameraSettings;
};

PlayerOptions& playerOptions();  // of the game that runs

}  // namespace quav
