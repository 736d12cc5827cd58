#include "client/accounts/account_info.h"

#include "model/test_catalogue.h"

namespace quav {
namespace {

TEST(AccountInfo, ReadsWhatIsThere) {
  const AccountInfo accounts(readJson(R"({"currentUserGameId": "b", "accounts": [
      {}, {"user_game_id": "b", "token": "t", "last_login": {"type": "anon"},
           "logins": [{"username": "u", "password": "p", "type": "email"}, {}]}]})"));
  ASSERT_TRUE(accounts.currentAccount);
  EXPECT_EQ(accounts.currentAccount->token, "t");
  EXPECT_EQ(accounts.currentAccount->lastLogin->type, "anon");
  EXPECT_EQ(accounts.currentAccount->loginList->at(0).password, "p");
  EXPECT_FALSE(accounts.accountList->at(0)->lastLogin);
  EXPECT_EQ(accounts.toJson(true).ToString(),
            R"({"currentUserGameId":"b", "accounts":[{}, {"user_game_id":"b", "last_login":{"type":"anon"}, )"
            R"("token":"t", "logins":[{"username":"u", "type":"email"}, {}]}]})");
  EXPECT_EQ(accounts.toJson(false).ToString().find("token"), std::string::npos);
  EXPECT_EQ(AccountInfo(readJson(R"({"currentUserGameId": "c", "accounts": [{}]})")).currentAccount, nullptr);
  EXPECT_FALSE(AccountInfo(readJson("{}")).accountList);
}

TEST(AccountInfo, KnowsWhoseLoginsTheyAre) {
  AccountInfo accounts(readJson("{}"));
  EXPECT_FALSE(accounts.hasAccount());
  const VykAuthLogin phone("ann", "", "anon"), letter("a@b.c", "p", "email");
  const auto both = std::make_shared<AuthAccount>("both"), one = std::make_shared<AuthAccount>("one");
  for (const VykAuthLogin& login : {phone, letter, phone}) both->addLogin(login);
  both->useLogin(phone);
  one->addLogin({"bob", "", "anon"});
  one->useLogin(one->loginList->at(0));
  const auto shared = std::make_shared<AuthAccount>("shared");
  shared->addLogin(letter);
  for (const AuthAccountPtr& account : {both, one, shared}) accounts.addAccount(account);

  EXPECT_EQ(accounts.getGameIds(), (std::vector<std::string>{"both", "one"}));
  EXPECT_EQ(accounts.getUsernames("anon"), (std::vector<std::string>{"ann", "bob"}));
  EXPECT_EQ(accounts.getUnboundAccount(), one);
  EXPECT_EQ(accounts.findAccountWithLogin(letter), both);
  EXPECT_EQ(accounts.findAccountWithLogin({"a@b.c", "q", "email"}), nullptr);
  EXPECT_EQ(accounts.findAccountWithLogin("a@b.c", "email"), both);
  accounts.useAccount(both);
  EXPECT_TRUE(accounts.isCurrentAccount(phone));
  accounts.deleteAccount(accounts.accountList->at(0));
  EXPECT_EQ(accounts.numAccounts(), 1);
  EXPECT_EQ(accounts.currentAccount, nullptr);
  accounts.addAccount(std::make_shared<AuthAccount>("without logins"));
  EXPECT_EQ(accounts.getUsernames("anon"), std::vector<std::string>{"bob"});
  accounts.clear();
  EXPECT_EQ(accounts.toJson(true).ToString(), R"({"accounts":[]})");
}

}  // namespace
}  // namespace quav
