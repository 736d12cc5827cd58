#include "services/vyk_notifications.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <cstdlib>
#include <span>

#include "base/enum_names.h"
#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "client/saves/save_files.h"
#include "client/server/server_session.h"
#include "commands/account/profile.h"
#include "engine/engine.h"
#include "engine/platform/notifications.h"
#include "engine/platform/platform.h"
#include "foundation/files/save_container.h"
#include "foundation/files/vfs.h"
#include "json/json_serializer.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/validation_code.h"
#include "model/player/entities/structure.h"
#include "model/rules/roles.h"
#include "services/vyk_social.h"

namespace quav {
namespace {

constexpr const char* queueFile = "queued_notifications";
constexpr const char* channel = "local";
// What is due so soon is not worth telling; and two of one text so close together are one.
constexpr std::int64_t nearby = 2500;

GameServerState& gameState() { return GameServerState::Instance(); }
Notifications& device() { return Engine::current().platform().notifications(); }
std::int64_t calendarNow() { return Engine::current().clock().calendarMillis(); }

// Files count steps of 100 nanoseconds from the year 1, and mark the number with its highest bit.
constexpr std::int64_t stepsInMilli = 10'000, stepsBefore1970 = 621'355'968'000'000'000;
constexpr std::uint64_t mark = std::uint64_t{1} << 63;

std::string fileTime(std::int64_t millis) {
  const auto steps = static_cast<std::uint64_t>(millis * stepsInMilli + stepsBefore1970);
  return std::to_string(static_cast<std::int64_t>(steps | mark));
}
std::int64_t fromFileTime(const std::string& text) {
  const auto steps = static_cast<std::uint64_t>(readNumber<std::int64_t>(text).value_or(0)) & ~mark;
  return (static_cast<std::int64_t>(steps) - stepsBefore1970) / stepsInMilli;
}

std::string timeText(std::int64_t millis) {
  return fmt::format("{:%Y-%m-%d %H:%M:%S}", fmt::gmtime(static_cast<std::time_t>(millis / millisPerSecond)));
}

}  // namespace

void VykNotifications::install() { NotificationPort::install(std::make_shared<VykNotifications>()); }

VykNotifications::VykNotifications() {
  device().addChannel({.id = channel, .name = "Game", .description = "Game notifications", .importance = 4});
  VykSocial::setupFileSystem(VykSocial::PACK_NAME);
  load();
}

// --- what is told

VykNotifications::Kind VykNotifications::kindOf(const WorkNotification& work) {
  const Structure& place = *work.structure;
  const EntityType type = work.subject.entity ? work.subject.entity->getType() : EntityType::INVALID;
  if (type == EntityType::LOOT_TABLE) return Kind::DESTORY_OBJECT;
  if (type == EntityType::MONSTER) {
    return isBreedingGround(place) ? Kind::EGG
           : isHatchery(place)     ? Kind::MONSTER
           : isRift(place)         ? Kind::CHROMATIC_RIFT
           : isTeleporter(place)   ? Kind::TELEPORT
           : isCave(place)         ? Kind::WONDERMINE
                                   : Kind::GENERIC;
  }
  const std::int32_t upgrade = tuning().structureUpgrade.Id();
  const bool isUpgrade =
      upgrade != 0 && work.recipe && std::ranges::any_of(work.recipe->rewards, [&](const auto& reward) {
        return reward->getDatabaseID() == upgrade;
      });
  return isUpgrade                ? Kind::UPGRADE
         : isDeconstructor(place) ? Kind::DECONSTRUCTOR
         : isWishingWell(place)   ? Kind::WISHING_WELL
                                  : Kind::GENERIC;
}

const char* VykNotifications::textOf(Kind kind) {
  switch (kind) {
    case Kind::MONSTER:
      return "NOTIFICATION_MONSTER_DONE";
    case Kind::EGG:
      return "NOTIFICATION_EGG_DONE";
    case Kind::DESTORY_OBJECT:
      return "NOTIFICATION_DESTORY_OBJECT_DONE";
    case Kind::COME_BACK:
      return "NOTIFICATION_COME_BACK";
    case Kind::UPGRADE:
      return "NOTIFICATION_UPGRADE_DONE";
    case Kind::TELEPORT:
      return "NOTIFICATION_TELEPORT";
    case Kind::WONDERMINE:
      return "NOTIFICATION_WONDERMINE";
    case Kind::CHROMATIC_RIFT:
      return "NOTIFICATION_CHROMATIC_RIFT";
    case Kind::DECONSTRUCTOR:
      return "NOTIFICATION_DECONSTRUCTOR";
    case Kind::WISHING_WELL:
      return "NOTIFICATION_WISHING_WELL";
    case Kind::GENERIC:
      return "NOTIFICATION_GENERIC_DONE";
  }
  return nullptr;  // a newer version has left it in the file
}

VykNotifications::Notification VykNotifications::make(Kind kind, const std::string& name, std::int64_t due) {
  const std::string text =
      VykLocalization::getString(textOf(kind), {{"{RECIPE}", VykLocalization::getString(name)}});
  return {kind, name, text, due, count_++};
}

VykNotifications::Notification VykNotifications::makeFrom(const WorkNotification& work) {
  const Kind kind = kindOf(work);
  const EntityStatic* named = kind == Kind::DESTORY_OBJECT ? work.recipe : work.subject.entity.Object();
  return make(kind, named ? named->entityName : "",
              calendarNow() + gameState().internalNowServerTime().elapsedTime(work.due));
}

// --- scheduling

void VykNotifications::note(std::string_view what, const Notification& notification) {
  Log::info("VykNotifications: {}id: {} c: {} d: {} t: {}", what, notification.id, nameOf(notification.kind),
            notification.text, timeText(notification.due));
}

void VykNotifications::scheduleLocalNotification(const WorkNotification& work) {
  if (isOn_ && schedule(makeFrom(work))) save();
}
void VykNotifications::scheduleLocalNotification(std::int32_t delay, Kind kind, const std::string& name) {
  if (isOn_ && schedule(make(kind, name, calendarNow() + delay * millisPerSecond))) save();
}

// Of what happens again and again only the last is worth coming back for.
bool VykNotifications::schedule(Notification notification) {
  if (!textOf(notification.kind) || notification.due - calendarNow() < nearby) return false;
  const auto isSame = [&](const Notification& other) { return other.text == notification.text; };
  const Kind kind = notification.kind;
  if (kind == Kind::GENERIC || kind == Kind::DESTORY_OBJECT || kind == Kind::COME_BACK) {
    const auto isLater = [&](const Notification& other) {
      return other.kind == kind && other.due >= notification.due;
    };
    if (std::ranges::any_of(queued_, isLater)) return note("Not Longest: ", notification), false;
    note("New Longest: ", notification);
    cancel(isSame);
  }
  for (const Notification& other : queued_) {
    if (!isSame(other)) continue;
    Log::routineWarning("Found matching notification ({}). Info Time: {} => Notification Time: {}",
                        other.text, timeText(notification.due), timeText(other.due));
    if (std::abs(other.due - notification.due) <= nearby)
      return note("Duplicate Found: ", notification), false;
  }
  note("Start: ", notification);
  notification.platformId = device().schedule({.title = notification.text,
                                               .due = notification.due,
                                               .channel = channel,
                                               .icon = "icon_0",
                                               .isHiddenInGame = true});
  queued_.push_back(std::move(notification));
  return true;
}

void VykNotifications::cancelFutureLocalNotification(const WorkNotification& work) {
  if (!isOn_) return;
  const Notification gone = makeFrom(work);
  note("cancelFutureLocalNotification ", gone);
  cancel([&](const Notification& other) {
    return other.text == gone.text && std::abs(other.due - gone.due) <= nearby;
  });
  save();
}

void VykNotifications::cancel(const std::function<bool(const Notification&)>& isMeant) {
  std::erase_if(queued_, [&](const Notification& notification) {
    if (!isMeant(notification)) return false;
    device().cancel(notification.platformId);
    return true;
  });
}

// --- as the player wants it

void VykNotifications::update() {
  constexpr int longestPause = 250;  // frames
  const bool isWanted = playerOptions().pushNotificationsEnabled;
  if (isWanted != isOn_) {
    isWanted ? start() : stop();
  } else if (++pause_ <= longestPause) {
    return;
  }
  pause_ = 0;
  device().clearShown();  // who plays sees it all
  const std::string& token = device().remoteToken();
  if (!isOn_ || !token.empty()) tellToken(token);
}

// The device may still have those of the last run.
void VykNotifications::start() {
  isOn_ = true;
  device().cancelScheduled();
  for (Notification& notification : std::exchange(queued_, {})) schedule(std::move(notification));
  save();
  device().registerRemote();
}

void VykNotifications::stop() {
  isOn_ = false;
  device().cancelScheduled();
  queued_.clear();
  save();
  device().unregisterRemote();
}

// Each account has a server's promise of its own to send here.
void VykNotifications::tellToken(const std::string& token) {
  GameServerState& game = gameState();
  const std::string owner = game.session->userGameID();
  const bool isKnown = token == remoteToken_ && (token.empty() || owner == tokenOwner_);
  if (isKnown || GameServerState::disableServer) return;
  const auto command = game.command<GameNotificationToken>(std::optional(token), game.getPlatform());
  if (game.tryCommand(command) != ValidationCode::SUCCESS) return;  // later, when the player is at home
  remoteToken_ = token;
  tokenOwner_ = owner;
  save();
}

// --- what is kept

void VykNotifications::Notification::jsonKeys(JsonKeys& json) {
  std::string time = json.writing() ? fileTime(due) : "";
  json.key("c", kind);
  json.key("d", name);
  json.key("fd", text);
  json.key("t", time);
  json.key("id", id);
  if (json.reading()) due = fromFileTime(time);
}

void VykNotifications::load() {
  const std::string text = VykSocial::LoadFile(VykSocial::PACK_NAME, queueFile);
  if (text.empty()) return;
  try {
    const JsonObject file(JsonSerializer::Decode(text));
    JsonKeys keys(file, 0);
    keys.key("nc", count_, 0);
    keys.key("rnk", remoteToken_, "");
    keys.key("rnu", tokenOwner_, "");
    const JsonArray notifications = file.getJsonArray("ns");
    for (const JsonObject& one : notifications.objects()) {
      readRecord(queued_.emplace_back(), 0, one.getJsonObject("obj"));
    }
  } catch (const Error& error) {
    Log::warning("The notifications of the last time cannot be read: {}", error.what());
  }
}

void VykNotifications::save() {
  std::erase_if(queued_, [now = calendarNow()](const Notification& one) { return one.due <= now + nearby; });
  JsonArrayBuilder notifications;
  for (const Notification& one : queued_) {
    notifications.add(JsonObjectBuilder().add("obj", recordBuilder(one)));
  }
  JsonObjectBuilder file;
  file.add("ns", notifications).add("nc", count_).add("rnk", remoteToken_).add("rnu", tokenOwner_);
  // In the background, because a disk may take longer than a frame.
  gameState().saves->later([disk = VFS::GetFileSystem(VykSocial::PACK_NAME), text = file.build().ToString()] {
    disk->write(queueFile, packSave(std::as_bytes(std::span(text))));
  });
}

}  // namespace quav
