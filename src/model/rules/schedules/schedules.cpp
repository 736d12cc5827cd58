#include "model/rules/schedules/schedules.h"

#include <fmt/chrono.h>

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/game/game_server_state_base.h"

namespace quav {
namespace {

constexpr const char* RIFT_SCHEDULES_KEY = "rift_schedules";
constexpr const char* LAST_SCHEDULE_UPDATED_TIMESTAMP_KEY = "last_schedule_updated_timestamp";
constexpr const char* NEXT_SCHEDULE_REFRESH_TIMESTAMP_KEY = "next_refresh_timestamp";
constexpr const char* RIFT_IDS_SEEN_KEY = "rift_ids_seen";

}  // namespace

// --- reading and writing

Schedules::Rifts Schedules::readRifts(const JsonArray& array) {
  const int dataFormat = GameServerStateBase::Instance().getDataFormatVersion();
  Rifts rifts;
  for (const Rift& rift : fromJson<std::vector<Rift>>(array, dataFormat)) {
    rift->OnRiftStatusChange.subscribe(this, &Schedules::RiftSchedule_OnRiftStatusChange);
    rifts[rift->id] = rift;
  }
  return rifts;
}

void Schedules::adopt(Rifts rifts) {
  for (const auto& [id, rift] : rifts) rift_schedules[id] = rift;
}

void Schedules::Init(ServerTime refreshTimeStamp, ServerTime lastUpdatedScheduleTimestamp,
                     const JsonObject& scheduleInstances) {
  GameServerStateBase& game = GameServerStateBase::Instance();
  Rifts rifts = readRifts(scheduleInstances.getJsonArray("rs"));
  if (game.outstandingCommands() == 0) {
    rift_schedules.clear();
    nextScheduleRefresh = refreshTimeStamp;
    lastScheduleUpdated = lastUpdatedScheduleTimestamp;
  }
  adopt(std::move(rifts));
  game.saveScheduleData();
  ReloadRiftScheduleCaches();
}

void Schedules::LoadSchedulesFromFile(const JsonObject& scheduleJson, bool forceScheduleRefresh) {
  nextScheduleRefresh = lastScheduleUpdated = {};
  seenRiftIds.clear();
  try {
    adopt(readRifts(scheduleJson.getJsonArray(RIFT_SCHEDULES_KEY)));
    if (scheduleJson.containsKey(RIFT_IDS_SEEN_KEY)) {
      const JsonObject seen = scheduleJson.getJsonObject(RIFT_IDS_SEEN_KEY);
      for (const auto& island : GameServerStateBase::Instance().getStaticData()->islands.GetList()) {
        const std::string key = std::to_string(island->getDatabaseID());
        if (!seen.containsKey(key)) continue;
        seenRiftIds[island->getDatabaseID()] = fromJson<std::vector<std::string>>(seen.get(key));
      }
    }
    if (!forceScheduleRefresh) {
      const ServerTime next(NEXT_SCHEDULE_REFRESH_TIMESTAMP_KEY, scheduleJson);
      lastScheduleUpdated = ServerTime(LAST_SCHEDULE_UPDATED_TIMESTAMP_KEY, scheduleJson);
      nextScheduleRefresh = next;
    }
  } catch (const Error&) {
    Log::currentException("reading the saved schedules");
  }
  ReloadRiftScheduleCaches();
}

JsonObject Schedules::toJson() const {
  JsonArrayBuilder rifts;
  for (const auto& [id, rift] : rift_schedules) rifts.add(rift->toJson());
  JsonObjectBuilder seen;
  for (const auto& [island, ids] : seenRiftIds) seen.add(std::to_string(island), asJson(ids));
  JsonObjectBuilder json;
  lastScheduleUpdated.SaveToJson(LAST_SCHEDULE_UPDATED_TIMESTAMP_KEY, json);
  nextScheduleRefresh.SaveToJson(NEXT_SCHEDULE_REFRESH_TIMESTAMP_KEY, json);
  return json.add(RIFT_SCHEDULES_KEY, rifts).add(RIFT_IDS_SEEN_KEY, seen).build();
}

// --- what is open

void Schedules::UpdateRiftStatus() {
  for (const auto& [id, rift] : rift_schedules) rift->UpdateRiftStatus();
}

void Schedules::ReloadRiftScheduleCaches() {
  activeSchedules.clear();
  openSoonSchedules.clear();
  const GameServerStateBase& game = GameServerStateBase::Instance();
  if (!game.getStaticData()) return;  // between two games
  for (const auto& [id, rift] : rift_schedules) {
    const bool isOpen = rift->GetRiftStatus() == RiftStatus::Open;
    if (rift->client_version > game.getStaticDataVersion()) continue;
    if (!isOpen && rift->GetRiftStatus() != RiftStatus::OpenSoon) continue;
    for (const std::int32_t monsterId : rift->monsters) {
      const auto* monster = dynamic_cast<const MonsterStatic*>(game.getStaticData()->getItemByID(monsterId));
      if (!monster || monster->chromaticColor != ChromaticColor::Original) continue;
      for (const std::int32_t islandId : rift->islands) {
        if (!findDefinition<IslandStatic>(islandId) || !monster->isValidIsland(islandId)) continue;
        Rift& best = (isOpen ? activeSchedules : openSoonSchedules)[islandId][monsterId];
        const bool isBetter = !best || (isOpen ? rift->timeRemaining() < best->timeRemaining()
                                               : rift->TimeUntilOpen() < best->TimeUntilOpen());
        if (isBetter) best = rift;
      }
    }
  }
  OnRiftSchedulesReloaded();
}

std::int64_t Schedules::GetShortestRiftTimeOnIsland(std::int32_t islandId) const {
  std::int64_t shortest = -1;
  if (const RiftsByMonster* rifts = GetActiveSchedules(islandId)) {
    for (const auto& [monsterId, rift] : *rifts) {
      const std::int64_t time = rift->timeRemaining();
      if (shortest < 0 || time < shortest) shortest = time;
    }
  }
  return shortest;
}

std::int64_t Schedules::GetShortestRiftTime() const {
  std::int64_t shortest = -1;
  for (const auto& [islandId, rifts] : activeSchedules) {
    const std::int64_t time = GetShortestRiftTimeOnIsland(islandId);
    if (shortest < 0 || time < shortest) shortest = time;
  }
  return shortest;
}

Schedules::Rift Schedules::getRiftScheduleInstance(std::int32_t islandId, std::int32_t monsterId) const {
  for (const RiftsByMonster* rifts : {GetActiveSchedules(islandId), GetOpenSoonSchedules(islandId)}) {
    const Rift* found = rifts ? rifts->find(monsterId) : nullptr;
    if (found) return *found;
  }
  return nullptr;
}

Schedules::Rift Schedules::getRiftScheduleInstanceById(const std::string& id) const {
  const Rift* found = rift_schedules.find(id);
  return found ? *found : nullptr;
}

void Schedules::printRiftSchedules() const {
  for (const auto& [id, rift] : rift_schedules) {
    const ServerTime from = rift->isActive() ? rift->CurrentStartTime() : rift->NextStartTime();
    std::string text = fmt::format("Id: {} Schedule Id: {}\n", id, rift->schedule_id);
    text += fmt::format("Start Time: {:%Y-%m-%d, %H:%M:%S} End Time: {}\n\n",
                        fmt::gmtime(static_cast<std::time_t>(from.getLong() / 1000)), rift->timeToExpiry());
    for (const std::int32_t monster : rift->monsters) text += fmt::format("Monster Id: {}\n", monster);
    Log::info("{}", text);
  }
}

bool Schedules::SetRiftSeen(std::int32_t islandId) {
  std::vector<std::string>& seen = seenRiftIds[islandId];
  bool isAnyNew = false;
  if (const RiftsByMonster* rifts = GetActiveSchedules(islandId)) {
    for (const auto& [monsterId, rift] : *rifts) {
      if (contains(seen, rift->id)) continue;
      seen.push_back(rift->id);
      isAnyNew = true;
    }
  }
  std::erase_if(seen, [&](const std::string& id) { return !rift_schedules.contains(id); });
  return isAnyNew;
}

}  // namespace quav
