#include "client/neighbours/made_up_letters.h"

#include <array>
#include <vector>

#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::int32_t bongoStones = 401, mango = 50, coconut = 51, palmPlank = 80, sandBrick = 81;

struct Letter {
  const char* subject;  // and the key of its text, with "_TEXT"
  std::vector<std::pair<std::int32_t, std::int32_t>> gifts;
};

}  // namespace

std::optional<Mail> makeNextLetter(const PlayerState& player, ServerTime now) {
  if (!player.info.tutorialComplete || !player.mailbox) return {};
  const ServerTime latest = player.mailbox->lastCheckedAutoCollect;
  const std::int64_t day = now.getLong() / millisPerDay;
  const bool isFirst = !latest.isValid();
  if (!isFirst && latest.getLong() / millisPerDay >= day) return {};

  const std::array<Letter, 3> daily = {Letter{"LETTER_TIDE", {{palmPlank, 2}, {sandBrick, 2}}},
                                       Letter{"LETTER_SONG", {}},
                                       Letter{"LETTER_PICNIC", {{mango, 3}, {coconut, 2}}}};
  const Letter welcome{"LETTER_WELCOME", {{CoinsID(), 100}, {mango, 5}, {bongoStones, 1}}};
  const Letter& letter = isFirst ? welcome : daily[static_cast<std::size_t>(day) % daily.size()];
  Mail mail;
  mail.id = fmt::format("letter-{}", now.getLong());
  mail.senderId = "neighbour";
  mail.senderName = "LETTER_SENDER_HARBOUR";
  mail.subject = letter.subject;
  mail.message = std::string(letter.subject) + "_TEXT";
  mail.startTime = now.getLong();
  for (const auto& [item, count] : letter.gifts) {
    Attachment& gift = mail.entities[std::to_string(item)];
    gift.dbId = item;
    gift.amount = count;
    gift.level = 1;
  }
  return mail;
}

}  // namespace quav
