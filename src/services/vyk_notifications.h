#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "model/json_keys.h"
#include "model/ports/notification_port.h"

namespace quav {

// Has the device tell players what is ready for them while they are away. What it has scheduled is kept
// beside the saves, for the next start, and goes when the player wants no notifications.
class VykNotifications final : public NotificationPort {
 public:
  static void install();  // for each start of the game
  VykNotifications();

  void update() override;
  void scheduleLocalNotification(const WorkNotification& work) override;
  void cancelFutureLocalNotification(const WorkNotification& work) override;

  // The numbers stand in files.
  enum class Kind : std::int32_t {
    MONSTER = 1,
    EGG = 2,
    DESTORY_OBJECT = 3,
    UPGRADE = 4,
    GENERIC = 6,
    COME_BACK = 7,
    TELEPORT = 8,
    WONDERMINE = 9,
    CHROMATIC_RIFT = 10,
    DECONSTRUCTOR = 11,
    WISHING_WELL = 12
  };
  // In so many seconds, about something with that key.
  void scheduleLocalNotification(std::int32_t delay, Kind kind, const std::string& name);

 private:
  struct Notification {
    void jsonKeys(JsonKeys& json);

    Kind kind = Kind::GENERIC;
    std::string name;      // the key of what is ready
    std::string text;      // in the language that the player had at the time
    std::int64_t due = 0;  // by the device's calendar
    std::int32_t id = 0;
    int platformId = 0;
  };
  static Kind kindOf(const WorkNotification& work);
  static const char* textOf(Kind kind);
  Notification make(Kind kind, const std::string& name, std::int64_t due);
  Notification makeFrom(const WorkNotification& work);

  static void note(std::string_view what, const Notification& notification);  // in the log
  void start();
  void stop();
  bool schedule(Notification notification);  // unless another one makes it needless
  void cancel(const std::function<bool(const Notification&)>& isMeant);
  void tellToken(const std::string& token);
  void load();
  void save();

  bool isOn_ = false;
  int pause_ = 0;  // frames since the device was last asked for news
  std::vector<Notification> queued_;
  std::int32_t count_ = 0;                // of all that there ever were
  std::string remoteToken_, tokenOwner_;  // that the game server knows, and whose it is
};

constexpr auto enumNames(VykNotifications::Kind) {
  return std::array{"NONE",           "MONSTER",       "EGG",         "DESTORY_OBJECT", "UPGRADE",
                    "CRAFTING",       "GENERIC",       "COME_BACK",   "TELEPORT",       "WONDERMINE",
                    "CHROMATIC_RIFT", "DECONSTRUCTOR", "WISHING_WELL"};
}

}  // namespace quav
