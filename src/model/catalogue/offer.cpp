#include "model/catalogue/offer.h"

#include <algorithm>

#include "base/containers.h"
#include "base/numbers.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/server_command.h"
#include "model/player/inventory.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

// One flat row of numbers: the first and the last version of each range.
template <>
struct JsonForm<std::vector<VersionRange>> {
  static std::vector<VersionRange> read(const Value& stored, int) {
    std::vector<VersionRange> ranges;
    const JsonArray row(stored);
    for (std::int32_t i = 0, size = row.size(); i + 2 <= size; i += 2) {
      ranges.push_back({row.getInt(i), row.getInt(i + 1)});
    }
    return ranges;
  }
  static Value write(const std::vector<VersionRange>& ranges) {
    JsonArrayBuilder row;
    for (const VersionRange& range : ranges) row.add(range.minVersion).add(range.maxVersion);
    return row;
  }
};

namespace {

std::int32_t clampTo32(std::int64_t number) {
  using Limits = std::numeric_limits<std::int32_t>;
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(number, Limits::min(), Limits::max()));
}

}  // namespace

// --- reading and writing

void Offer::jsonKeys(JsonKeys& json) {
  json.key("id", databaseId);
  std::string title = name();
  json.key("name", title, "null");
  setName(std::move(title));
  json.key("gold", goldMultiplier);
  json.key("diamond", diamondMultiplier);
  json.key("xp", xpMultiplier);
  json.key("rare", rareMultiplier);
  json.key("time", timeMultiplier);
  json.key("validTime", validTime);
  json.key("requirements", requirementsMultiplier);
  json.key("piggy", piggybankMultiplier, 100);
  json.key("canShowToast", canShowToast, false);
  json.key("toastDuration", toastDuration, 0);
  json.key("toastShowOptions", showOptions, ShowOptions::None);
  json.key("showAlways", showAlways, false);
  json.keyUnless("entity", representativeEntity, 0);
  json.keyUnless("manual", manual, false);
  json.keyUnless("disabled", disabled, false);
  json.keyUnless("bonusItems", bonusItems, {});
  json.key("commandList", commands, {});
  json.keyUnless("platforms", platforms, {});
  json.keyUnless("clientVersions", clientVersions, {});
  json.keyUnless("validStrings", validStrings, {});
  json.keyUnless("validEntities", validEntities, {});
  json.keyUnless("validIslands", validIslands, {});
}

Offer::Map Offer::jsonArrayToDict(int dataFormat, const JsonArray& array) {
  Map offers;
  for (auto& offer : fromJson<std::vector<std::shared_ptr<Offer>>>(array, dataFormat)) {
    const std::int32_t id = offer->databaseId;
    addNew(offers, "offers", id, std::move(offer));
  }
  return offers;
}

JsonArray Offer::dictToJsonArray(const Map& offers) {
  JsonArrayBuilder array;
  for (const auto& [id, offer] : offers) array.add(offer->toJson());
  return array.build();
}

// --- the token that limits an offer to a player's own time

bool Offer::isDefaultOffer() const { return databaseId == tuning().defaultOffer.Id(); }

const EntityStatic* Offer::getRepresentativeEntity() const {
  return representativeEntity == 0 ? nullptr : findDefinition<EntityStatic>(representativeEntity);
}

const TokenStatic* Offer::token() const {
  return dynamic_cast<const TokenStatic*>(getRepresentativeEntity());
}

ServerTime Offer::tokenStart() const {
  const TokenStatic* held = token();
  const PlayerState* player = GameServerStateBase::Instance().activePlayer.get();
  if (!held || !player) return {};
  const auto stamp = player->inventory.hasTimeStamp(held->timeStamp);
  return stamp ? stamp->time : ServerTime();
}

EventTimer Offer::PersonalValidTime() const {
  EventTimer personal = validTime;
  const ServerTime start = tokenStart();
  if (start.isAfter(personal.start)) personal.start = start;
  if (start.isValid() && token()->duration.isValid()) {
    ServerTime limit = start;
    limit.addTime(token()->duration);
    if (!personal.end.isValid() || personal.end.isAfter(limit)) personal.end = limit;
  }
  return personal;
}

// --- what it holds for

bool Offer::applies(std::int32_t commandType) const { return contains(commands, commandType); }

bool Offer::applies(const ServerCommand& command, std::int32_t grace) const {
  if (!validTime.isActiveAt(command.when, grace)) return false;
  if (!applies(command.commandType()) && !isDefaultOffer()) return false;

  const GameServerStateBase& game = GameServerStateBase::Instance();
  if (game.getClientVersion() < clientSince::offerLimits) return true;
  return isSupportedOnClient(game.getClientVersion()) && isOnPlatform(game.getPlatform().value_or("")) &&
         isAbout(command) && isOpenToPlayer(command.when);
}

bool Offer::isAbout(const ServerCommand& command) const {
  if (validStrings && !validStrings->empty()) {
    const auto isValid = [&](const std::string& target) {
      return target.empty() || contains(*validStrings, target);
    };
    if (std::ranges::none_of(command.getTargetStrings(), isValid)) return false;
  }
  if (validEntities && !validEntities->empty()) {
    const auto isValid = [&](std::int32_t id) { return contains(*validEntities, id); };
    if (std::ranges::none_of(command.getTargetEntityIDs(), isValid)) return false;
  }
  if (validIslands && !validIslands->empty()) {
    const std::int32_t island = command.getTargetIslandId();
    const IslandStatic* limbo = limboIsland();
    const bool isAnywhere = island == -1 || (limbo && island == limbo->getDatabaseID());
    if (!isAnywhere && !contains(*validIslands, island)) return false;
  }
  return true;
}

bool Offer::isOpenToPlayer(ServerTime when) const {
  if (representativeEntity == 0) return true;
  const PlayerState* player = GameServerStateBase::Instance().activePlayer.get();
  if (!player || player->inventory.count(representativeEntity) < 1) return false;

  const ServerTime start = tokenStart();
  if (!start.isValid()) return true;
  const ServerTime duration = token()->duration;
  return when.isEqualOrAfter(start) && (!duration.isValid() || start.elapsedTime(when) < duration.getLong());
}

bool Offer::isSupportedOnClient(std::int32_t version) const {
  return !clientVersions || clientVersions->empty() ||
         std::ranges::any_of(*clientVersions, [&](const VersionRange& range) {
           return range.minVersion <= version && version <= range.maxVersion;
         });
}

bool Offer::isOnPlatform(const std::string& platform) const {
  return !platforms || contains(*platforms, platform);
}
bool Offer::hasValidEntity(std::int32_t id) const { return validEntities && contains(*validEntities, id); }

// --- what it changes

std::int32_t Offer::raise(std::int32_t value, std::int32_t multiplier) {
  return clampTo32(std::int64_t{value} * multiplier / 100);
}
std::int32_t Offer::lower(std::int32_t value, std::int32_t multiplier) {
  return clampTo32(guardedDivide<std::int64_t>(std::int64_t{value} * 100, multiplier));
}
std::int64_t Offer::applyModXpUp(std::int64_t xp) const {
  return wrappingMultiply<std::int64_t>(xp, xpMultiplier) / 100;
}

}  // namespace quav
