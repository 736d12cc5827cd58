#include "client/neighbours/made_up_rifts.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"

namespace quav {
namespace {

// Those that the rift's recipes take.
std::vector<const MonsterStatic*> welcomeMonsters() {
  std::vector<const MonsterStatic*> monsters;
  const auto* rift = dynamic_cast<const StructureStatic*>(tuning().rift.Object());
  if (!rift) return monsters;
  for (const RecipeStatic* recipe : rift->recipeBook.recipes) {
    for (const InventoryEntityPtr& item : recipe ? recipe->requirements : InventoryEntityList()) {
      if (const auto* monster = dynamic_cast<const MonsterStatic*>(item->entity.Object()))
        monsters.push_back(monster);
    }
  }
  return monsters;
}

}  // namespace

// Each opening is called the same on all days: a monster that jumped in while there was no connection did so
// through an opening that the client has heard of some days before.
ResponseScheduleData makeRiftSchedules(ServerTime now) {
  constexpr std::int64_t daysAhead = 7, daysBack = 7, openFor = 22 * millisPerHour;
  const std::int64_t today = now.getLong() / millisPerDay;
  const auto monsters = welcomeMonsters();
  const auto kinds = std::ssize(monsters);
  JsonArrayBuilder rifts;
  for (std::int64_t day = std::max<std::int64_t>(today - daysBack, 0); kinds > 0 && day < today + daysAhead;
       ++day) {
    const MonsterStatic& monster = *monsters[static_cast<std::size_t>((kinds - day % kinds) % kinds)];
    RiftScheduleInstance rift;
    rift.id = rift.name = fmt::format("rift-{}-{}", monster.getDatabaseID(), day);
    rift.monsters = {monster.getDatabaseID()};
    rift.openSoonSecond = daysAhead * millisPerDay / millisPerSecond;
    for (const auto& island : GameServerState::Instance().getStaticData()->islands.GetList()) {
      if (monster.isValidIsland(island->getDatabaseID())) rift.islands.push_back(island->getDatabaseID());
    }
    rift.eventStartTimes = {{ServerTime(day * millisPerDay), ServerTime(day * millisPerDay + openFor)}};
    rifts.add(rift.toJson());
  }
  ResponseScheduleData made;
  made.lastUpdated = now.getLong();
  made.nextScheduledRefresh = (today + 1) * millisPerDay;
  made.scheduleInstances = JsonObjectBuilder().add("rs", rifts).build();
  return made;
}

void announceRifts(ServerTime now) {
  const auto schedules = Schedules::Instance();
  if (!schedules || schedules->nextScheduleRefresh.isAfter(now)) return;
  const ResponseScheduleData made = makeRiftSchedules(now);
  schedules->Init(ServerTime(made.nextScheduledRefresh), ServerTime(made.lastUpdated),
                  made.scheduleInstances);
}

}  // namespace quav
