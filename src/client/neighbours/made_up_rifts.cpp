#include "client/neighbours/made_up_rifts.h"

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

ResponseScheduleData makeRiftSchedules(ServerTime now) {
  constexpr std::int64_t daysAhead = 7, openFor = 22 * millisPerHour;
  const std::int64_t today = now.getLong() / millisPerDay;
  const auto monsters = welcomeMonsters();
  JsonArrayBuilder rifts;
  for (std::size_t i = 0; i < monsters.size(); ++i) {
    RiftScheduleInstance rift;
    rift.id = rift.name = fmt::format("rift-{}-{}", monsters[i]->getDatabaseID(), today);
    rift.monsters = {monsters[i]->getDatabaseID()};
    rift.openSoonSecond = daysAhead * millisPerDay / millisPerSecond;
    for (const auto& island : GameServerState::Instance().getStaticData()->islands.GetList()) {
      if (monsters[i]->isValidIsland(island->getDatabaseID()))
        rift.islands.push_back(island->getDatabaseID());
    }
    for (std::int64_t day = today; day < today + daysAhead; ++day) {
      if ((day + static_cast<std::int64_t>(i)) % std::ssize(monsters) != 0) continue;
      rift.eventStartTimes.emplace_back(ServerTime(day * millisPerDay),
                                        ServerTime(day * millisPerDay + openFor));
    }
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
