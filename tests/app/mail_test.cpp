#include <algorithm>

#include "app/game_fixture.h"
#include "client/local/local_data.h"
#include "client/server/command_sender.h"
#include "commands/crafting/queueing.h"
#include "engine/platform/ads.h"
#include "engine/platform/platform.h"
#include "engine/platform/service_desk.h"
#include "engine/platform/store.h"
#include "island/structures/ui_structure.h"
#include "menus/mail/mail_entry_script.h"
#include "menus/start/island_load_resume_ads.h"
#include "model/player/entities/structure.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/space.h"
#include "services/ads/ad_data_requester.h"
#include "ui/core/input_lock.h"
#include "ui/core/menu_script.h"

namespace quav {
namespace {

class MailTest : public IslandFixture {
 public:
  static constexpr std::int32_t mailbox = 308, bongoStones = 401, mango = 50, reedFlute = 70, farm = 320,
                                growMango = 1100;

  MailTest() { player().info.tutorialComplete = true; }

  bool wasAsked(std::string_view request) {
    return std::ranges::count(engine.platform().desk().requests(), request) > 0;
  }
};

TEST_F(MailTest, ALetterComesIsReadEmptiedAndThrownAway) {
  game().sender->internalForceCommandsNow();
  run(2);
  EXPECT_TRUE(hasNews(mailbox));
  shoot("letter_waits");
  play(R"(
click "MAILBOX"
wait "menu_mailbox/Letter"
wait 1
expect no "ContextButton_Info")");
  shoot("mailbox");
  play(R"(
click "menu_mailbox/Letter/Subject label"
wait "Message label"
wait 0.5
expect disabled "Trash button")");
  shoot("letter");

  // What does not fit stays in the bottle.
  const std::int64_t before = count(mango);
  player().inventory.internalSetItem({reedFlute, 10'000});
  play(R"(
click "Attachments tab"
wait 0.5)");
  shoot("gifts");
  EXPECT_EQ(find("Tab highlight")->transform().position(), find("Attachments tab")->transform().position());
  play(R"(
click "Gift 50"
wait "menu_popup_notification"
wait 0.5)");
  shoot("vault_full");
  play(R"(
click "menu_popup_notification/OK"
wait no "menu_popup_notification")");
  EXPECT_EQ(count(mango), before);
  player().inventory.internalSetItem({reedFlute, 0});
  const std::int64_t coins = count(CoinsID());
  play(R"(
click "Gift 50"
expect "Collected item")");
  EXPECT_TRUE(Onlooker(engine).find("Quantity label").empty()) << "the letter has said how many";
  play(R"(
click "Gift 4"
wait 1
expect disabled "Gift 50"
expect disabled "Trash button")");
  EXPECT_EQ(count(mango), before + 5);
  EXPECT_EQ(count(CoinsID()), coins + 100);

  // A decoration wants its place, and the letter opens again afterwards. A double click changes nothing.
  clickTwice("Gift 401", "Gift 401", 0.02);
  play(R"(
wait "ContextButton_Confirm"
wait 0.5)");
  shoot("placing_gift");
  play(R"(
click "ContextButton_Confirm"
wait "menu_mailbox/Gift 401"
wait 1
expect disabled "Gift 401")");
  EXPECT_EQ(find("Gifts hint")->require<Label>().alpha(), 0.5f);
  shoot("emptied");
  EXPECT_TRUE(first(bongoStones).InstanceItem());
  play(R"(
click "Trash button"
click "menu_popup_confirmation/Yes"
wait "Mailbox empty"
click "menu_mailbox/Close"
wait no "menu_mailbox"
click "MAILBOX"
wait "Mailbox empty")");
  EXPECT_EQ(player().mailbox->numMail(), 0);
  EXPECT_FALSE(hasNews(mailbox));

  // What has left the catalogue keeps no letter.
  Mail old;
  old.id = "old";
  old.entities["gone"].dbId = 999'999;
  old.entities["gone"].amount = 1;
  player().mailbox->addMail(old);
  play(R"(
click "menu_mailbox/Close"
wait no "menu_mailbox"
click "MAILBOX"
click "menu_mailbox/Letter/Subject label"
click "Attachments tab"
expect "Message label"
click "Trash button"
click "menu_popup_confirmation/Yes"
wait "Mailbox empty")");
}

TEST_F(MailTest, AGiftThatIsRefusedStaysInItsLetter) {
  constexpr std::int32_t pipfrond = 200;
  Mail letter;
  letter.id = "beds";
  letter.entities["guest"].dbId = pipfrond;
  letter.entities["guest"].amount = 1;
  for (const std::int32_t item : {50, 51, 52, 53, 54}) {
    letter.entities[std::to_string(item)].dbId = item;
    letter.entities[std::to_string(item)].amount = 3;
  }
  player().mailbox->removeMail(player().mailbox->mail().begin()->first);
  player().mailbox->addMail(letter);
  const auto openLetter = [this] {
    grid().AttemptSelectEntity(&first(mailbox));
    play(R"(
click "menu_mailbox/Letter/Subject label"
wait 0.5
click "Attachments tab"
wait 0.5)");
  };
  openLetter();
  shoot("gifts_many");
  std::vector<WorldEntityPtr> sleepers;
  const auto beRefused = [&] {
    play(R"(
click "Gift guest"
wait "ContextButton_Confirm"
wait 0.5)");
    while (usedBeds(player(), coreIslandId()) < bedCount(player(), coreIslandId()))
      sleepers.push_back(put(pipfrond, coreIslandId()));
    grid().moveToFreeCell();
    play(R"(
click "ContextButton_Confirm"
wait "menu_insufficient_beds"
wait 0.5
expect no "menu_mailbox")");
  };
  const auto freeBeds = [&] {
    for (const WorldEntityPtr& one : std::exchange(sleepers, {})) player().destroyInstanceItem(one);
  };
  beRefused();
  play(R"(
click "menu_insufficient_beds/Later"
wait "menu_mailbox/Gift guest"
wait 1)");
  shoot("gift_refused");
  EXPECT_FALSE(grid().MovingEntity);
  EXPECT_FALSE(player().mailbox->mail().at("beds").allAttachmentsCollected());
  play(R"(
click "menu_mailbox/Close"
wait no "menu_mailbox"
click "FARM"
expect "menu_constructor_farm")");

  // Whoever sees about beds can go from there to the letter.
  freeBeds();
  openLetter();
  beRefused();
  play(R"(
click "menu_insufficient_beds/Castle"
wait "menu_castle"
wait 1)");
  freeBeds();
  openLetter();
  play(R"(
click "Gift guest"
wait "ContextButton_Confirm")");
}

using LetterTest = MenuFixture;

TEST_F(LetterTest, TheirDateReadsTheSameInEveryLanguage) {
  Mail letter;
  letter.startTime = noonOfJuly;
  for (const char* language : {"de", "en"}) {
    chooseLanguage(language);
    auto& row = engine.assets().find<Template>("menus/mail_entry")->copy(engine.scene());
    row.require<MailEntryScript>().Init(letter);
    const std::string date = textOf(*row.child("Sent label"));
    EXPECT_TRUE(std::regex_match(date, std::regex(R"(01/07/2025 \d+:\d\d [AP]M)"))) << date;
  }
}

TEST_F(MailTest, NewsLeadToWebPagesOnly) {
  Ads& service = engine.platform().ads();
  UIManager::Instance()->PushMenu<MenuScript>("menu_bulletinboard")->Init();
  play(R"(
wait "menu_bulletinboard/News[3]"
wait 0.5)");
  shoot("news");
  play(R"(
click "menu_bulletinboard/News[3]"
wait "menu_news_page"
expect no "menu_news_page/Link button"
click "menu_news_page/Close"
wait no "menu_news_page"
click "Social tab"
wait 1)");
  shoot("discover");
  play(R"(
click "menu_bulletinboard/News[1]"
wait "menu_news_page/Link button"
wait 0.5)");
  shoot("news_page");
  play(R"(
click "menu_news_page/Link button"
click "menu_news_page/Close"
wait no "menu_news_page")");
  EXPECT_TRUE(wasAsked("links.open https://en.wikipedia.org/wiki/Polyphony"));
  EXPECT_TRUE(game().local->bulletinNews.hasNewsBeenViewed("NativeAd_3"));
  EXPECT_FALSE(game().local->bulletinNews.hasNewsBeenViewed("NativeAd_1"));

  service.offer("news_list",
                {.nativeAds = R"({"ad_list": [{"id": 9, "title": "x", "link": "file:///bin/sh"}]})"});
  service.showNews("news_list", 9);
  play(R"(
wait "menu_news_page"
expect no "menu_news_page/Link button")");
}

TEST_F(MailTest, AFilmIsReadyForWhoeverMayWantToSpeedWorkUp) {
  IslandLoadResumeAds::Instance()->touch();
  const auto timesLoadedAfterALook = [this] {
    first(farm).Select();
    run(1);
    UIManager::Instance()->PopAll();
    run(1);
    return std::ranges::count(engine.platform().desk().requests(), "ads.load speed_up_video ");
  };
  EXPECT_EQ(timesLoadedAfterALook(), 1) << "before anything grows there";
  EXPECT_EQ(timesLoadedAfterALook(), 1);
  engine.scene().tellFocused(false);
  engine.passTime(450'000);
  engine.scene().tellFocused(true);
  EXPECT_EQ(timesLoadedAfterALook(), 2) << "the player was away for long";
}

TEST_F(MailTest, AFilmSpeedsWorkUpOnce) {
  auto& nursery = dynamic_cast<UIStructure&>(first(farm));
  ASSERT_EQ(game().tryCommand(game().command<GameCraftQueueAdd>(nursery.InstanceId(), growMango)),
            ValidationCode::SUCCESS);
  game().sender->internalForceCommandsNow();  // the server grants a film
  run(1);
  nursery.ShowSpeedUpAtIndex(0);
  play(R"(
click "Watch video"
wait "menu_film"
wait 1.5)");
  shoot("film");
  EXPECT_TRUE(InputLock::isHeld());
  EXPECT_FALSE(nursery.finished(0));
  play("wait no \"menu_film\"");
  run(1);
  EXPECT_FALSE(InputLock::isHeld());
  EXPECT_TRUE(nursery.finished(0));
  EXPECT_EQ(count(AdCoinID()), 1) << "one is gone, and there is another for the next film";
  EXPECT_FALSE(engine.platform().ads().has("speed_up_video")) << "but not at once";

  // The ad service is told of a player once they have an account.
  AdDataRequester::Instance()->touch();
  player().info.userGameId = "77";
  player().adData.currentData["AMOUNT_SPENT"] = "5";
  run(0.2);
  const auto& requests = engine.platform().desk().requests();
  const auto asked = std::ranges::find_if(requests, [](const std::string& request) {
    return request.starts_with("ads.requestMediation 77 amount_spent=5&game=quav2&") &&
           request.find("&vyk_id=77&user_game_id=77&") != request.npos && request.ends_with("&isChild=1");
  });
  EXPECT_NE(asked, requests.end()) << testing::PrintToString(requests);

  const auto timesAsked = [&requests] {
    return std::ranges::count_if(
        requests, [](const std::string& request) { return request.starts_with("ads.requestMediation"); });
  };
  for (const auto& [level, times] : {std::pair{1, 1}, {3, 2}, {4, 2}}) {
    player().info.level = level;
    run(0.2);
    EXPECT_EQ(timesAsked(), times) << "at level " << level;
  }
  for (const char* purchase : {"com.vellumfen.quav2.coins.499", "com.vellumfen.quav2.diamonds.499"}) {
    engine.platform().store().deliver(purchase);
    run(0.2);
    game().AdSegmentDataUpdated();
    run(0.2);
    EXPECT_EQ(timesAsked(), 3) << purchase;
  }
}

}  // namespace
}  // namespace quav
