#include "ui/actions/mail_gifts.h"

#include "client/game_server_state.h"
#include "commands/mail/mail.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"

namespace quav {

std::shared_ptr<GameMailCollect> takeOutOfMail(const std::string& mailId, const std::string& attachmentId) {
  constexpr std::int32_t nowhere = -1;
  const GameServerState& game = GameServerState::Instance();
  const auto& mailbox = game.activePlayer->mailbox;
  const bool isThere =
      mailbox && mailbox->containsMailWithID(mailId) && (*mailbox)[mailId].attachmentExist(attachmentId);
  const std::int32_t island = isThere ? (*mailbox)[mailId].getAttachment(attachmentId).islandId : 0;
  return game.command<GameMailCollect>(mailId, attachmentId, island, 0, nowhere, nowhere, false);
}

}  // namespace quav
