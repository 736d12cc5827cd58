#include "client/neighbours/made_up_letters.h"

#include <algorithm>
#include <array>
#include <utility>

#include "client/neighbours/neighbours.h"
#include "model/player/player_info.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::int32_t bongoStones = 401, mango = 50, humDrop = 143;

enum class Gift { none, food, material, coins, hums, pearls };

struct Letter {
  const char* subject;  // and the key of its text, with "_TEXT"
  const char* sender;   // a neighbour, or else the harbour master
  Gift gift;
};

// One a day, so that none comes twice in four weeks.
constexpr auto harbour = "", marlo = "neighbour-marlo", tinka = "neighbour-tinka",
               bramble = "neighbour-bramble", juna = "neighbour-juna", fip = "neighbour-fip";
constexpr std::array daily{
    Letter{"LETTER_TIDE", harbour, Gift::material}, Letter{"LETTER_NET", fip, Gift::coins},
    Letter{"LETTER_RECIPE", juna, Gift::food},      Letter{"LETTER_REHEARSAL", bramble, Gift::hums},
    Letter{"LETTER_DRUMS", tinka, Gift::material},  Letter{"LETTER_BET", marlo, Gift::coins},
    Letter{"LETTER_SONG", harbour, Gift::none},     Letter{"LETTER_OYSTER", fip, Gift::pearls},
    Letter{"LETTER_ROOF", juna, Gift::material},    Letter{"LETTER_SOUP", marlo, Gift::food},
    Letter{"LETTER_CLOCK", bramble, Gift::coins},   Letter{"LETTER_WHALE", harbour, Gift::material},
    Letter{"LETTER_RAIN", tinka, Gift::food},       Letter{"LETTER_KITE", juna, Gift::hums},
    Letter{"LETTER_SNORE", fip, Gift::coins},       Letter{"LETTER_FOG", harbour, Gift::none},
    Letter{"LETTER_PICNIC", harbour, Gift::food},   Letter{"LETTER_LADDER", bramble, Gift::material},
    Letter{"LETTER_CHOIR", marlo, Gift::coins},     Letter{"LETTER_COUSIN", fip, Gift::pearls},
    Letter{"LETTER_TWINS", tinka, Gift::material},  Letter{"LETTER_PANCAKES", juna, Gift::food},
    Letter{"LETTER_QUEUE", harbour, Gift::coins},   Letter{"LETTER_ECHO", bramble, Gift::hums},
    Letter{"LETTER_MAP", fip, Gift::food},          Letter{"LETTER_STARS", harbour, Gift::none},
    Letter{"LETTER_WINDOW", marlo, Gift::coins},    Letter{"LETTER_BOTTLE", harbour, Gift::hums}};

// From which level on, and what.
using Presents = std::array<std::pair<std::int32_t, std::int32_t>, 5>;
constexpr Presents food{{{1, mango}, {5, 60}, {9, 61}, {14, 63}, {20, 65}}},
    material{{{1, 80}, {3, 81}, {6, 82}, {14, 83}, {18, 84}}};

std::int32_t bestFor(std::int32_t level, const Presents& presents) {
  std::int32_t best = 0;
  for (const auto& [from, item] : presents) {
    if (from <= level) best = item;
  }
  return best;
}

// Worth opening at any level: some minutes of play.
std::int32_t pocketMoney(std::int32_t level) { return std::max(100, 10 * level * level / 50 * 50); }

void put(Mail& letter, std::int32_t item, std::int32_t count) {
  Attachment& gift = letter.entities[std::to_string(item)];
  gift.dbId = item;
  gift.amount = count;
  gift.level = 1;
}

void put(Mail& letter, Gift gift, std::int32_t level) {
  constexpr std::int32_t some = 3;
  switch (gift) {
    case Gift::none:
      return;
    case Gift::food:
      return put(letter, bestFor(level, food), some);
    case Gift::material:
      return put(letter, bestFor(level, material), some);
    case Gift::coins:
      return put(letter, CoinsID(), pocketMoney(level));
    case Gift::hums:
      return put(letter, humDrop, some);
    case Gift::pearls:
      return put(letter, DiamondsID(), some);
  }
}

}  // namespace

std::string mailKey(ServerTime when) { return fmt::format("sent-{}", when.getLong()); }

std::optional<Mail> makeNextLetter(const PlayerState& player, ServerTime now) {
  if (!player.info.tutorialComplete || !player.mailbox) return {};
  const ServerTime latest = player.mailbox->lastCheckedAutoCollect;
  const std::int64_t day = now.getLong() / millisPerDay;
  const bool isFirst = !latest.isValid();
  if (!isFirst && latest.getLong() / millisPerDay >= day) return {};

  constexpr Letter welcome{"LETTER_WELCOME", harbour, Gift::coins};
  const Letter& letter = isFirst ? welcome : daily[static_cast<std::size_t>(day) % daily.size()];
  const Neighbour* neighbour = findNeighbour(letter.sender);
  Mail mail;
  mail.id = mailKey(now);
  mail.senderId = neighbour ? neighbour->userId : "neighbour";
  mail.senderName = neighbour ? neighbour->name : "LETTER_SENDER_HARBOUR";
  if (neighbour) mail.senderImage = profileOf(*neighbour)->displayImage;
  mail.subject = letter.subject;
  mail.message = std::string(letter.subject) + "_TEXT";
  mail.startTime = now.getLong();
  put(mail, letter.gift, player.info.level);
  if (isFirst) {
    put(mail, mango, 5);
    put(mail, bongoStones, 1);
  }
  return mail;
}

}  // namespace quav
