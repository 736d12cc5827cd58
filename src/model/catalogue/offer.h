#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/collections/database_id_holder.h"
#include "model/json_keys.h"
#include "model/player/entities/event_timer.h"

namespace quav {

class EntityStatic;
class LootBagStatic;
class ServerCommand;
class TokenStatic;

// The multipliers by which offers are compared.
enum class CouponType : std::int32_t {
  GOLD_MULTIPLIER,
  DIAMOND_MULTIPLIER,
  XP_MULTIPLIER,
  TIME_MULTIPLIER,
  RARE_MULTIPLIER,
  REQUIREMENTS_MULTIPLIER,
};

// When a sale may announce itself; several can be set.
enum class ShowOptions : std::int32_t {
  None = 0,
  Startup = 1,
  IslandSwitch = 2,
  ResumeGame = 4,
};

struct VersionRange {
  // Where one end passes the other, it takes that along.
  void setMinVersion(std::int32_t version) {
    minVersion = version;
    maxVersion = std::max(maxVersion, version);
  }
  void setMaxVersion(std::int32_t version) {
    maxVersion = version;
    minVersion = std::min(minVersion, version);
  }
  friend bool operator==(const VersionRange&, const VersionRange&) = default;

  std::int32_t minVersion = 0;  // both included
  std::int32_t maxVersion = 0;
};

// A sale or coupon: for some time, some commands of some players cost less, take less time or yield more.
class Offer : public Asset, public DatabaseIDHolder {
 public:
  using Map = std::map<std::int32_t, std::shared_ptr<Offer>>;  // by id

  static std::shared_ptr<Offer> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<Offer>(dataFormat, json);
  }
  JsonObjectBuilder toJson() const { return recordBuilder(*this); }
  void jsonKeys(JsonKeys& json);
  static Map jsonArrayToDict(int dataFormat, const JsonArray& array);  // throws when two have the same id
  static JsonArray dictToJsonArray(const Map& offers);

  std::int32_t getDatabaseID() const override { return databaseId; }
  void setDatabaseID(std::int32_t id) override { databaseId = id; }
  bool isDefaultOffer() const;
  const EntityStatic* getRepresentativeEntity() const;  // none when it has none

  // --- when it holds
  EventTimer PersonalValidTime() const;  // narrowed by the token that the player holds

  // --- what it holds for
  bool applies(std::int32_t commandType) const;
  // Also looks at the time, which may pass the end by `grace` milliseconds, and at all other limits.
  bool applies(const ServerCommand& command, std::int32_t grace = 0) const;
  bool isSupportedOnClient(std::int32_t version) const;
  bool isOnPlatform(const std::string& platform) const;
  bool hasValidEntity(std::int32_t id) const;

  // --- what it changes; what does not fit becomes the nearest number that does
  std::int32_t applyModGoldUp(std::int32_t coins) const { return raise(coins, goldMultiplier); }
  std::int32_t applyModDiamondUp(std::int32_t diamonds) const { return raise(diamonds, diamondMultiplier); }
  std::int32_t applyModTimeUp(std::int32_t seconds) const { return raise(seconds, timeMultiplier); }
  std::int32_t applyPiggybankUp(std::int32_t coins) const { return raise(coins, piggybankMultiplier); }
  std::int64_t applyModXpUp(std::int64_t xp) const;
  std::int32_t applyModGoldDown(std::int32_t coins) const { return lower(coins, goldMultiplier); }
  std::int32_t applyModDiamondDown(std::int32_t diamonds) const { return lower(diamonds, diamondMultiplier); }
  std::int32_t applyModTimeDown(std::int32_t seconds) const { return lower(seconds, timeMultiplier); }
  double getModTime() const { return timeMultiplier / 100.0; }

  std::int32_t databaseId = 0;
  EventTimer validTime;
  std::int32_t goldMultiplier = 100;  // all in hundredths
  std::int32_t diamondMultiplier = 100;
  std::int32_t xpMultiplier = 100;
  std::int32_t rareMultiplier = 100;
  std::int32_t timeMultiplier = 100;
  std::int32_t requirementsMultiplier = 100;
  std::int32_t piggybankMultiplier = 100;
  std::int32_t representativeEntity = 0;  // an item that the player must hold, such as a token; 0 for none
  bool manual = false;                    // never picked by itself
  bool disabled = false;                  // not announced

  bool canShowToast = false;
  std::int64_t toastDuration = 0;  // in milliseconds
  ShowOptions showOptions = ShowOptions::None;
  bool showAlways = false;

  std::vector<std::int32_t> commands;
  std::vector<std::shared_ptr<LootBagStatic>> bonusItems;
  // Each is a limit only when it is there.
  std::optional<std::vector<std::string>> platforms = {{"ios", "android", "amazon", "PC"}};
  std::optional<std::vector<VersionRange>> clientVersions;
  std::optional<std::vector<std::string>> validStrings;
  std::optional<std::vector<std::int32_t>> validEntities;
  std::optional<std::vector<std::int32_t>> validIslands;

 private:
  static std::int32_t raise(std::int32_t value, std::int32_t multiplier);
  static std::int32_t lower(std::int32_t value, std::int32_t multiplier);
  bool isAbout(const ServerCommand& command) const;
  bool isOpenToPlayer(ServerTime when) const;
  const TokenStatic* token() const;
  ServerTime tokenStart() const;  // when the player got the token; not valid when that is not known
};

}  // namespace quav
