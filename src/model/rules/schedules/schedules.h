#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "model/player/server_time.h"
#include "model/rules/schedules/rift_schedule_instance.h"

namespace quav {

// All rifts that the server has announced, and where one is open now or will be soon. It looks at the clock
// in every frame.
class Schedules : public SingletonBehaviour<Schedules> {
 public:
  using Rift = std::shared_ptr<RiftScheduleInstance>;
  using Rifts = OrderedMap<std::string, Rift>;
  using RiftsByMonster = OrderedMap<std::int32_t, Rift>;

  static void describe(TypeBuilder<Schedules>& type) { type.base<Component>(); }
  void OnFrame() override { UpdateRiftStatus(); }

  // --- what the server sends. While it waits for commands, what is new is added to what is there. Throws,
  // and changes nothing, when any of it cannot be read.
  void Init(ServerTime refreshTimeStamp, ServerTime lastUpdatedScheduleTimestamp,
            const JsonObject& scheduleInstances);

  // --- the save file. One that cannot be read counts as none, and the server sends everything again.
  void LoadSchedulesFromFile(const JsonObject& scheduleJson, bool forceScheduleRefresh);
  JsonObject toJson() const;

  // --- by island and monster: of several that are open, the one that closes first; of several to come, the
  // one that opens first. None when there is no such rift.
  const RiftsByMonster* GetActiveSchedules(std::int32_t islandId) const {
    return activeSchedules.find(islandId);
  }
  const RiftsByMonster* GetOpenSoonSchedules(std::int32_t islandId) const {
    return openSoonSchedules.find(islandId);
  }
  bool IsAnyRiftOpen() const { return !activeSchedules.empty(); }
  bool IsAnyRiftOpenOnIsland(std::int32_t islandId) const { return GetActiveSchedules(islandId); }
  bool IsAnyRiftOpenSoon() const { return !openSoonSchedules.empty(); }
  bool IsAnyRiftOpenSoonOnIsland(std::int32_t islandId) const { return GetOpenSoonSchedules(islandId); }
  std::int64_t GetShortestRiftTimeOnIsland(std::int32_t islandId) const;              // in seconds, or -1
  std::int64_t GetShortestRiftTime() const;                                           // the same, anywhere
  Rift getRiftScheduleInstance(std::int32_t islandId, std::int32_t monsterId) const;  // open, or else to come
  Rift getRiftScheduleInstanceById(const std::string& id) const;
  const Rifts& all() const { return rift_schedules; }  // by id, also those that are over
  void printRiftSchedules() const;                     // all, into the log

  // The player looks at the island: true when a rift is open there that was not seen before. Save the
  // schedules then.
  bool SetRiftSeen(std::int32_t islandId);

  void UpdateRiftStatus();
  void ReloadRiftScheduleCaches();
  Event<> OnRiftSchedulesReloaded;

  ServerTime nextScheduleRefresh;  // as the server wants them back
  ServerTime lastScheduleUpdated;

 private:
  using RiftsByIsland = OrderedMap<std::int32_t, RiftsByMonster>;

  Rifts readRifts(const JsonArray& array);
  void adopt(Rifts rifts);
  void RiftSchedule_OnRiftStatusChange(RiftScheduleInstance&, RiftStatus, RiftStatus) {
    ReloadRiftScheduleCaches();
  }

  Rifts rift_schedules;
  RiftsByIsland activeSchedules, openSoonSchedules;
  OrderedMap<std::int32_t, std::vector<std::string>> seenRiftIds;  // by island
};

}  // namespace quav
