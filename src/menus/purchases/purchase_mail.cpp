#include "menus/purchases/purchase_mail.h"

#include "base/containers.h"
#include "client/game_server_state.h"
#include "commands/inventory/piggybank.h"
#include "commands/mail/mail.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/landmarks/ui_mailbox.h"
#include "island/travelling.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"
#include "ui/actions/mail_gifts.h"
#include "ui/actions/piggybank.h"
#include "ui/actions/player_action.h"

namespace quav {
namespace {

bool select(const Ref<Grid>& island) {
  const auto boxes = island ? island->all<UIMailbox>() : std::vector<UIMailbox*>();
  if (!boxes.empty()) island->AttemptSelectEntity(boxes.front());
  return !boxes.empty();
}

}  // namespace

bool collectPurchases(const std::vector<std::string>& newMail) {
  const auto& mailbox = GameServerState::Instance().activePlayer->mailbox;
  if (!mailbox) return true;
  const Mailbox before = *mailbox;
  const std::int32_t hammer = tuning().piggybankHammer.Id();
  bool isAllTaken = true;
  for (const auto& [id, mail] : before.mail()) {
    if (mail.senderId != "IAP" || !mail.autoCollect) continue;
    for (const auto& [key, attachment] : mail.entities) {
      if (attachment.allCollected()) continue;
      const std::int32_t item = attachment.dbId;
      if (item != CoinsID() && item != DiamondsID() && item != hammer) {
        if (contains(newMail, id)) isAllTaken = false;
        continue;
      }
      const auto done = act(takeOutOfMail(id, key));
      if (!done || item != hammer) continue;
      // Too few coins in the bank leave the hammer for later.
      const auto breaking = piggybankCommand(id);
      act(breaking, {.promised = breaking, .showsError = false, .showsGains = false});
    }
  }
  return isAllTaken;
}

void showMailbox() {
  GameStateManager& world = GameStateManager::Instance();
  if (GameServerState::Instance().isVisiting() || select(world.grid)) return;
  travelTo(coreIslandId(), true, [] { select(GameStateManager::Instance().grid); });
}

}  // namespace quav
