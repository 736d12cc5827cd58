#include "commands/command_table.h"
#include "commands/star_chart/star_chart.h"
#include "model/game/command_registry.h"
#include "model/player/spinner_board_progress.h"

namespace quav {

void addStarChartCommands(CommandRegistry& registry) {
  registry.add<GameBonusCollect>();
  registry.add<GameBonusNewBoard>();
  registry.add<GameBonusSpin>();
  registry.add<ResponseBonusNewBoard>();
}

}  // namespace quav
