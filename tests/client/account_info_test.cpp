#include "client/accounts/account_info.h"

#include "model/test_catalogue.h"

namespace quav {
namespace {

TEST(AccountInfo, ReadsWhatIsThere) {
  const AccountInfo accounts(readJson(R"({"currentUserGameId": "b", "accounts": [
      {}, {"user_game_id": "b", "token": "t", "last_login": {"type": "anon"},
           "logins": [{"username": "u", "password": "p", "type": "email"}, {}]}]})"));
  ASSERT_TRUE(accounts.currentAccount());
  EXPECT_EQ(accounts.currentAccount()->token, "t");
  EXPECT_EQ(accounts.currentAccount()->lastLogin->type, "anon");
  EXPECT_EQ(accounts.currentAccount()->loginList.at(0).password, "p");
  EXPECT_FALSE(accounts.accountList.at(0).lastLogin);
  EXPECT_EQ(AccountInfo(readJson(R"({"accounts": [{}]})")).currentAccount(), nullptr);
  EXPECT_TRUE(AccountInfo(readJson("{}")).accountList.empty());
}

}  // namespace
}  // namespace quav
