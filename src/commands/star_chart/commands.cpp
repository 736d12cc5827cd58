#include "commands/command_table.h"
#include "commands/framework/command_registry.h"
#include "commands/star_chart/star_chart.h"

namespace quav {

void addStarChartCommands(CommandRegistry& registry) {
  registry.add<GameBonusCollect>();
  registry.add<GameBonusNewBoard>();
  registry.add<GameBonusSpin>();
  registry.add<ResponseBonusNewBoard>();
}

}  // namespace quav
