#include "commands/account/profile.h"

#include "commands/account/redemption_codes.h"
#include "commands/command_test.h"

namespace quav {
namespace {

using enum ValidationCode;

std::string letters(int count) { return std::string(count, 'x'); }

TEST_F(CommandTest, PlayersIntroduceThemselves) {
  const std::string notes = "\U0001F3B5\U0001F3B5\U0001F3B5\U0001F3B5\U0001F3B5\U0001F3B5\U0001F3B5";
  using Text = std::optional<std::string>;
  run({
      {"a name", [] { listen(QuestEventName::USER_NAME, 0); }, command<ServerPlayerName>(letters(15)),
       "player_info display_name: none -> \"xxxxxxxxxxxxxxx\"; quest -48 log count: 0 -> 1"},
      {"no name", {}, command<ServerPlayerName>(letters(0)), UNKNOWN_FAILURE},
      {"too long a name", {}, command<ServerPlayerName>(letters(16)), UNKNOWN_FAILURE},
      {"a name of notes, each of which counts twice",
       {},
       command<ServerPlayerName>(notes),
       "player_info display_name: none -> \"" + notes + "\""},
      {"too many notes", {}, command<ServerPlayerName>(notes + "\U0001F3B5"), UNKNOWN_FAILURE},
      {"a message",
       {},
       command<ServerPlayerMessage>(letters(35)),
       "player_info display_message: none -> \"" + letters(35) + "\""},
      {"no message any more", [] { player().info.displayMessage = "Hi"; },
       command<ServerPlayerMessage>(letters(0)), "player_info display_message: \"Hi\" -> none"},
      {"too long a message", {}, command<ServerPlayerMessage>(letters(36)), UNKNOWN_FAILURE},
      {"a picture", {}, command<ServerPlayerImage>(letters(3)), "player_info display_image: none -> \"xxx\""},
      {"no picture", {}, command<ServerPlayerImage>(letters(0)), UNKNOWN_FAILURE},
      {"a linked account",
       {},
       command<ServerFacebookID>(Text(letters(3))),
       "player_info facebook_id: none -> \"xxx\""},
      {"no link any more", [] { player().info.facebookId = "9"; }, command<ServerFacebookID>(Text("")),
       "player_info facebook_id: \"9\" -> none"},
      {"an account that is missing", {}, command<ServerFacebookID>(Text()), UNKNOWN_FAILURE},
      {"too long an account", {}, command<ServerFacebookID>(Text(letters(33))), UNKNOWN_FAILURE},
      {"the tutorial is over",
       {},
       command<ServerTutorialComplete>(),
       "player_info tutorial_complete: false -> true"},
  });
}

TEST_F(CommandTest, TheServerLearnsWhereThePlayerIsAndWhichCodesThereAre) {
  using Text = std::optional<std::string>;
  run({
      {"for notifications", {}, command<GameNotificationToken>(Text("t"), Text("android")), ""},
      {"on no platform", {}, command<GameNotificationToken>(Text("t"), Text()), UNKNOWN_FAILURE},
      {"the shortest code", {}, command<ServerRedemptionCode>(letters(4)), ""},
      {"too short a code", {}, command<ServerRedemptionCode>(letters(3)), UNKNOWN_FAILURE},
      {"a question about the longest code", {}, command<ServerRedemptionCodeCheck>(letters(24)), ""},
      {"too long a code", {}, command<ServerRedemptionCodeCheck>(letters(25)), UNKNOWN_FAILURE},
      {"the answer", {}, command<ResponseRedemptionCodeCheck>(letters(4), InventoryEntityList()), ""},
  });
}

}  // namespace
}  // namespace quav
