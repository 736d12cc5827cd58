#include "model/rules/mail/admin_mail_item.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/mail/master_text_item.h"
#include "model/rules/mail/reward_data.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/replies/server_replies.h"
#include "model/rules/replies/vyk_server_master_text.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

const char* mailText =
    R"({"key":"b", "sender_id":"s", "sender_name":"S", "message":"M", "title":"T", )"
    R"("auto_collect":false, "collected":false, "start_time":5, "end_time":9, "viewed":false, )"
    R"("platform":1, "entities":[{"dbId":7, "amount":3, "num_collected":0, "level":1, "island":0, )"
    R"("rewardId":"r", "slot":0, "id":"x"}]})";

// --- mail

TEST(Mailbox, ReadsBackWhatItWrites) {
  TestCatalogue game;
  game.add(7);  // nobody can take what the catalogue does not have
  const std::string text = std::string(R"({"mail":[)") + mailText + R"(], "last_timestamp":77})";
  Mailbox box(-1, readJson(text));
  EXPECT_EQ(box.toJson().ToString(), text);
  EXPECT_EQ(box.getNewMailCount(), 1);
  EXPECT_EQ(box.getLastMailId(), "b");
  EXPECT_EQ(Mailbox().getLastMailId(), "");
  EXPECT_EQ(Mailbox(-1, JsonObject()).numMail(), 0);
  EXPECT_THROW(Mailbox(-1, readJson("{}")), Error);
  EXPECT_THROW(Mailbox(-1, readJson(std::string(R"({"mail":[)") + mailText + "," + mailText + "]}")),
               ArgumentError);

  Mail& mail = box["b"];
  mail.collectAttachment("nobody", 1);
  EXPECT_FALSE(mail.viewed || mail.collected);
  mail.collectAttachment("x", 2);
  EXPECT_TRUE(mail.viewed && box.hasUncollectedMail());
  EXPECT_EQ(mail.uncollectedAttachments("x"), 1);
  mail.collectAttachment("x", 1);
  EXPECT_TRUE(mail.collected);
  EXPECT_FALSE(mail.canCollectAttachment("x") || box.hasUncollectedMail());
  EXPECT_THROW(box["c"], NotFoundError);
}

TEST(Mail, OlderClientsGetTheirTextsInAllLanguages) {
  TestCatalogue game;
  GameServerState::Instance().clientVersion = 9249;
  const JsonObject written = Mail(-1, readJson(mailText)).toJson();
  EXPECT_EQ(written.getJsonObject("title").getString("fr"), "T");
  EXPECT_EQ(Mail(-1, written).subject, "T");
  EXPECT_EQ(Mail(-1, written).message, "M");
}

TEST(MasterTextItem, SpeaksFiveLanguages) {
  MasterTextItem item(MasterTextItem::Type::NEWS, "english");
  item.deutsch = "deutsch";
  EXPECT_EQ(item.getText("de"), "deutsch");
  EXPECT_EQ(item.getText("pt"), "english");
  EXPECT_EQ(MasterTextItem::convertCategory("ADMIN_MAIL_SUBJECT"), MasterTextItem::Type::ADMIN_MAIL_SUBJECT);
}

TEST(RewardData, OldClaimsWereForAll) {
  const auto read = [](const char* claimed) {
    return RewardData(-1, readJson(std::string(R"({"amount": 9, "claimed": )") + claimed + "}"))
        .amount_claimed;
  };
  EXPECT_EQ(read("5"), 9);
  EXPECT_EQ(read("0"), 0);
}

TEST(TokenBox, KeepsOneRewardForEachTime) {
  const char* text = R"({"token":[{"time":1, "entity":2, "count":3}, {"time":4, "entity":5, "count":6}], )"
                     R"("last_timestamp":0})";
  TokenBox box(-1, readJson(text));
  EXPECT_EQ(box.toJson().ToString(), text);
  EXPECT_THROW(box.addToken({ServerTime(4), 1, 1}), ArgumentError);
}

TEST(AdminMailItem, HasAShortForm) {
  const AdminMailItem item(-1, readJson(R"({"item": 5, "subject_id": 3, "message_id": "M"})"));
  ASSERT_EQ(item.attachments.size(), 1u);
  EXPECT_EQ(item.attachments[0].amount, 1);
  EXPECT_EQ(item.attachments[0].dbId, 5);
  EXPECT_EQ(item.subjectId + item.messageId, "");
  EXPECT_FALSE(item.toJson().containsKey("id"));
}

// --- the market

TEST(PlayerMarket, DropsWhatBelongsToNothing) {
  TestCatalogue game;
  game.add(501);
  const JsonObject json =
      readJson(R"({"size": 3, "items": [[2, 501, 10, 250], [1, 9, 1, 1]], )"
               R"("boatRequests": [[1, 501, 1, 1, 0]], "modified": 5, )"
               R"("sales": [[2, "A", 2, ""], [4, "B", 4, "f"]], "boatAssists": [[1, "C", 1, ""]]})");
  PlayerMarket market(-1, json);
  EXPECT_EQ(
      market.toJson().ToString(),
      R"({"size":3, "items":[[1, 9, 1, 1, 0], [2, 501, 10, 250, 0]], "boatRequests":[[1, 501, 1, 1, 0]], )"
      R"("modified":5, "sales":[[2, "A", 2, ""]], "boatAssists":[[1, "C", 1, ""]]})");
  EXPECT_TRUE(market.isAssisted(1));
  PlayerMarket known(-1, json, true);  // with the unknown item goes the request under its number
  EXPECT_EQ(known.listings.size(), 1u);
  EXPECT_TRUE(known.boatRequests.empty() && known.boatAssists.empty());
  EXPECT_EQ(PlayerMarket(4).toJson().getJsonObject("owner").getString("user"), "");
  EXPECT_THROW(PlayerMarket(-1, readJson(R"({"items": [[1, 2, 3]], "boatRequests": [], "sales": [], )"
                                         R"("boatAssists": []})")),
               RangeError);
}

TEST(NewsPaper, HasTwoForms) {
  TestCatalogue game;
  game.add(501);
  NewsPaper paper;
  paper.ads = {{{1, 501, 3, 4, 1}, {"u", "U"}}, {{2, 9, 3, 4, 1}, {"v", "V"}}};
  const NewsPaper old(-1, paper.toJson(8141)), recent(-1, paper.toJson(8142));
  ASSERT_EQ(old.ads.size(), 2u);
  ASSERT_EQ(recent.ads.size(), 2u);
  EXPECT_EQ(old.ads[1].listing, paper.ads[1].listing);
  EXPECT_EQ(recent.ads[0].owner.playerName, "U");
  EXPECT_EQ(recent.ads[0].listing.advertise, 0);
  EXPECT_EQ(NewsPaper(-1, paper.toJson(8141), true).ads.size(), 1u);
  EXPECT_EQ(NewsPaper(-1, paper.toJson(8142, true)).ads.size(), 1u);
}

// --- what the server says

TEST(ServerReplies, OneThatCannotBeReadHidesNothing) {
  const JsonArray array = readJson(R"({"a": [{"type": 2, "errorId": 13, "errorMsg": "no"}, {"type": 4711}, )"
                                   R"({"type": 104, "clock": {}}, 7, {"type": 106, "mail": ""}, )"
                                   R"({"type": 104, "clock": 99, "owner": 7}]})")
                              .getJsonArray("a");
  const ResponseList responses = readResponses(array);
  ASSERT_EQ(responses.size(), 3u);
  EXPECT_EQ(dynamic_cast<ResponseError&>(*responses[0]).errorId, 13);
  EXPECT_EQ(dynamic_cast<ResponseTapjoyRewards&>(*responses[1]).mailbox, nullptr);
  EXPECT_EQ(writeResponses(responses).toString(),
            R"([{"type":2, "errorId":13, "errorMsg":"no"}, {"type":106, "mail":""}, )"
            R"({"type":104, "owner":7, "clock":99}])");
}

TEST(ServerReplies, EachKindComesBack) {
  for (
      const char* text : {
          R"({"type":10, "msg":"m"})",
          R"({"type":16, "server":"a", "id":"s", "index":1, "prev_session":2, "prev_sequence":3, "date_created":4, )"
          R"("sync_data":{"x":1}})",
          R"({"type":17})",
          R"({"type":100, "state":{"x":1}})",
          R"({"type":101, "commands":{"seq":2, "commands":[{"command":1}]}, "index":2})",
          R"({"type":102, "msg":"m"})",
          R"({"type":103, "maildata":{"x":1}})",
          R"({"type":105, "mailnew":3})",
          R"({"type":1002, "address":"a", "version":2, "minVersion":1})",
          R"({"type":1003, "coupon_list":{"dataFormat":1, "couponsVersionId":3, "coupons":[], "timestamps":)"
          R"([{"database_id":4}], "tokens":[]}})",
          R"({"type":1004, "server_text":{"timestamp":5, "en":{"A":"a"}, "fr":{}}})",
          R"({"type":1005, "last_updated_timestamp":1, "schedule_instances":{"rs":[]}, "next_schedule_refresh":2})",
      }) {
    const auto response = createResponse(readJson(text));
    ASSERT_TRUE(response) << text;
    EXPECT_EQ(response->toJson().ToString(), text);
  }
}

TEST(ServerTexts, AreFoundByLanguageAndKey) {
  const VykServerMasterText texts(0, readJson(R"({"timestamp": 5, "fr": {}, "en": {"A": "a", )"
                                              R"("SUBJECT_TAPJOY_REWARD": "r"}})"));
  EXPECT_EQ(texts.getLanguages(), (std::vector<std::string>{"en", "fr"}));
  EXPECT_EQ(texts.getString("A", "en"), "a");
  EXPECT_EQ(texts.getString("A", "de"), std::nullopt);
  EXPECT_EQ(texts.getString(38, "en"), "r");
  EXPECT_EQ(texts.getString(39, "en"), "");
  EXPECT_EQ(texts.getStringInAllLanguages("A").at("fr"), std::nullopt);
}

}  // namespace
}  // namespace quav
