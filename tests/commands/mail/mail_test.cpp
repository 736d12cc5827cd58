#include "commands/mail/mail.h"

#include "commands/command_test.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/space.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t kitchen = 321, mangoJam = 1110;

struct MailTest : CommandTest {
  MailTest() {
    forgetQuests();
    player().info.level = 3;
    Mail mail;
    mail.id = "m";
    const auto attach = [&](const char* key, std::int32_t id, std::int32_t amount) -> Attachment& {
      Attachment& made = mail.entities[key];
      made.dbId = id;
      made.amount = amount;
      made.level = made.slots = 1;
      return made;
    };
    attach("coins", coins, 10);
    attach("mangos", mango, 30);
    attach("taken", coins, 10).numCollected = 10;
    attach("retired", 99999, 1);
    attach("recipe", mangoJam, 1);
    attach("palm", decoration, 2);
    attach("abroad", decoration, 1).islandId = otherIsland;
    Attachment& pip = attach("monster", monsterKind, 1);
    pip.level = 3;
    pip.flags = WorldEntity::SPECIAL_ACQUISITION_FLAG;
    Attachment& house = attach("kitchen", kitchen, 1);
    house.level = 2;
    house.slots = 4;
    player().mailbox->addMail(mail);
    catalogue().getItemByID(mango)->storeVisible = true;
  }
  static auto collect(const std::string& attachment, std::int32_t islandId = 0, std::int32_t y = -1) {
    return command<GameMailCollect>(std::string("m"), attachment, islandId, 0, y < 0 ? -1 : 0, y, false);
  }
  // The vault has room for so many mangos more.
  static void leaveRoomFor(std::int32_t mangos) {
    const EntityStatic& entry = *catalogue().getItemByID(mango);
    const std::int32_t room =
        player().inventory.calcRemainingTotalSpace(entry, getPlayerInventoryLimit(player()));
    player().inventory.internalFindItem(mango)->internalAddCount(room - mangos);
  }
};

TEST_F(MailTest, AttachmentsAreCollectedOneByOne) {
  const auto kind = [](std::int32_t id) { return [=] { listen(QuestEventName::STRUCTURE_OWNED, id); }; };
  run({
      {"coins",
       {},
       collect("coins"),
       "inventory instanceCounter: 18 -> 19; item 4: 250 -> 260; mail 0 entities 0 num_collected: 0 -> 10; "
       "mail 0 viewed: false -> true"},
      {"as many as fit", [] { leaveRoomFor(4); }, collect("mangos"),
       "inventory instanceCounter: 18 -> 19; item 50: 396 -> 400; mail 0 entities 1 num_collected: 0 -> 4; "
       "mail 0 viewed: false -> true"},
      {"a full vault", [] { leaveRoomFor(0); }, collect("mangos"), INSUFFICIENT_INVENTORY_SPACE},
      {"before", {}, collect("taken"), ALREADY_COLLECTED},
      {"what is no more", {}, collect("retired"), UNKNOWN_FAILURE},
      {"a recipe", {}, collect("recipe"), INCORRECT_OBJECT_TYPE},
      {"nothing", {}, collect("nothing"), NO_ITEMS_FOUND},
      {"from no mail",
       {},
       command<GameMailCollect>(std::string("n"), std::string("coins"), 0, 0, 0, 0, false),
       NO_ITEMS_FOUND},
      {"too early", [] { catalogue().getItemByID(coins)->level = 9; }, collect("coins"), INSUFFICIENT_LEVEL},
      {"one of two trees",
       {},
       collect("palm", homeIsland, 5),
       "decoration 19: none -> on island 1; inventory instanceCounter: 18 -> 19; mail 0 entities 5 "
       "num_collected: 0 -> 1; mail 0 viewed: false -> true"},
      {"a tree for nowhere", {}, collect("palm"), INVALID_LOCATION},
      {"a tree for another island", {}, collect("abroad", homeIsland, 5), INVALID_ISLAND},
      {"a monster",
       {},
       collect("monster", homeIsland, 5),
       "inventory instanceCounter: 18 -> 19; mail 0 entities 7 num_collected: 0 -> 1; "
       "mail 0 viewed: false -> true; monster 19: none -> on island 1; order 19: none -> 1 of 53 for 46 of "
       "3, 93 of 4; quests questCounter: -13 -> -15; quests questRNG drawn"},
      {"a kitchen", kind(kitchen), collect("kitchen", homeIsland, 5),
       "inventory instanceCounter: 18 -> 19; inventory myGlobalRNG drawn; mail 0 entities 8 num_collected: 0 "
       "-> 1; mail 0 viewed: false -> true; order 19: none -> 3 of 81, 200 of 4 for 8 of 3; quest -44 log "
       "count: 0 -> 1; quests questCounter: -13 -> -15; quests questRNG drawn; structure 19: none -> on "
       "island 1"},
  });
  const auto made = entity<Structure>(19);
  EXPECT_EQ(made->getLevel(), 2);
  EXPECT_EQ(made->craftingQueue.slotCount, 4);
}

TEST_F(MailTest, MonstersComeAsTheyWereSent) {
  const auto taken = collect("monster", homeIsland, 5)();
  runOnBoth(taken);
  EXPECT_EQ(taken->placed->getLevel(), 3);
  EXPECT_TRUE(taken->placed->isSpecialAcquisition());
}

TEST_F(MailTest, WhatIsLeftInAMailKeepsIt) {
  const auto remove = [](const char* id) { return command<GameMailDelete>(std::string(id)); };
  run({
      {"something is in it", {}, remove("m"), MAIL_NOT_EMPTY},
      {"what the catalogue has lost is still there for the server",
       [] {
         auto& gifts = (*player().mailbox)["m"].entities;
         for (auto& [key, gift] : gifts) gift.collect(gift.uncollected());
         gifts["lost"].dbId = 9999;
         gifts["lost"].amount = 1;
       },
       remove("m"), MAIL_NOT_EMPTY},
      {"it is gone", {}, remove("n"), ""},
  });
  Mailbox& mailbox = *player().mailbox;
  EXPECT_EQ(viewedMailOf(mailbox), "");
  mailbox["m"].viewed = true;
  EXPECT_EQ(viewedMailOf(mailbox), "m,");

  // A command that is too late finds nothing to do.
  const auto late =
      game().command<GameMailCollect>(std::string("m"), std::string("taken"), 0, 0, 0, 0, false);
  const JsonObject before = player().toJson();
  EXPECT_TRUE(late->reward(player()).empty());
  runOnBoth(late);
  EXPECT_EQ(player().mailboxToJson().ToString(), PlayerState(-1, before).mailboxToJson().ToString());
}

TEST_F(MailTest, APlayerWithoutAMailboxHasNoMail) {
  player().mailbox = nullptr;
  EXPECT_EQ(collect("coins")()->valid(player()), NO_ITEMS_FOUND);
  EXPECT_TRUE(collect("coins")()->reward(player()).empty());
  EXPECT_EQ(game().command<GameMailDelete>(std::string("m"))->valid(player()), SUCCESS);
}

TEST_F(MailTest, WhatIsTakenWhileTheServerAnswersStaysTaken) {
  const auto answer = game().command<ResponseMailRefresh>(std::make_shared<Mailbox>(*player().mailbox));
  game().processGameCommand(*collect("coins")());
  game().processGameCommand(*answer);
  EXPECT_EQ(collect("coins")()->valid(player()), ALREADY_COLLECTED);
  EXPECT_EQ(collect("mangos")()->valid(player()), SUCCESS);
  EXPECT_TRUE((*answer->mailbox)["m"].canCollectAttachment("coins"));
}

TEST_F(MailTest, TheServerSendsTheMailbox) {
  const auto fresh = std::make_shared<Mailbox>();
  int told = 0;
  const Tracked listener;
  game().mailboxUpdated.subscribe(&listener, [&] { ++told; });
  runOnBoth(game().command<ResponseMailRefresh>(fresh));
  EXPECT_EQ(player().mailbox->numMail(), 0);
  EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace quav
