#include "commands/account/account_sync.h"
#include "commands/account/profile.h"
#include "commands/account/redemption_codes.h"
#include "commands/account/sessions.h"
#include "commands/command_table.h"
#include "model/game/command_registry.h"

namespace quav {

void addAccountCommands(CommandRegistry& registry) {
  registry.add<AccountDelete>();
  registry.add<AccountSyncState>();
  registry.add<AccountUpgradeStaticData>();
  registry.add<GameCreatePlayer>();
  registry.add<GameLogout>();
  registry.add<GameNotificationToken>();
  registry.add<ResponseAccountSyncState>();
  registry.add<ResponseGameLogout>();
  registry.add<ResponseRedemptionCodeCheck>();
  registry.add<ServerFacebookID>();
  registry.add<ServerPlayerImage>();
  registry.add<ServerPlayerMessage>();
  registry.add<ServerPlayerName>();
  registry.add<ServerRedemptionCode>();
  registry.add<ServerRedemptionCodeCheck>();
  registry.add<ServerTutorialComplete>();
}

}  // namespace quav
