#include "commands/command_table.h"
#include "commands/mail/mail.h"
#include "model/game/command_registry.h"

namespace quav {

void addMailCommands(CommandRegistry& registry) {
  registry.add<GameMailCollect>();
  registry.add<GameMailDelete>();
  registry.add<GameMailRefresh>();
  registry.add<GameMailView>();
  registry.add<ResponseMailRefresh>();
  registry.add<ResponseMailView>();
}

}  // namespace quav
