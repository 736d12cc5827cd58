#pragma once

#include <array>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "model/json_keys.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/replies/server_replies.h"

namespace quav {

class PlayerState;
struct AuthRequest;

// What a server can do wrong, or do by surprise, with the next request that allows it.
enum class Mischief {
  hang,       // does what it is asked, and keeps silent
  cut,        // the same, but the answer ends in the middle
  twice,      // says everything twice
  reject,     // refuses a good batch
  forget,     // no longer knows the session
  catalogue,  // has newer content
  coupons,    // grants other coupons
  mail,       // rewards the player
};
constexpr auto enumNames(Mischief) {
  return std::array{"hang", "cut", "twice", "reject", "forget", "catalogue", "coupons", "mail"};
}

// The game server and the auth server for whoever plays on this machine. It runs the players' commands by the
// same rules as the game, on players of its own, and keeps those in a folder.
class PracticeServer {
 public:
  explicit PracticeServer(std::filesystem::path folder) : folder_(std::move(folder)) {}

  struct Answer {
    std::string text;
    bool isSilent = false;  // nobody hears it
  };
  // Both take the token of the player and what the client sends in the field "data".
  Answer answerAuth(const std::string& token, const std::string& request);
  Answer answerGame(const std::string& token, const std::string& requests);

  void keepLetter(std::string_view letter) const;  // to the support, in its folder "letters"

  void misbehave(Mischief how) { mischief_.push_back(how); }

  // The player as the server knows it.
  const PlayerState& player(const std::string& token) { return *account(token).player; }

 private:
  // A player and the conversation with its client.
  struct Account {
    void jsonKeys(JsonKeys& json);

    std::shared_ptr<PlayerState> player;
    std::string sessionId;  // empty: the client has to sign in again
    std::int32_t sessionIndex = 0;
    std::int32_t sequenceIndex = 0;  // of the last batch in this session
    std::int32_t clientVersion = 0, staticDataVersion = 0;
    std::int32_t batches = 0;  // that the player has done, in all sessions
    std::int32_t lastBatchSession = 0;
    // What the server answered to the last of them, for a client that has not heard it.
    JsonObject added;
    Mailbox rewards;
    // A client names the last batch that it knows to be done by its session and place. So many are done then.
    struct Confirmed {
      void jsonKeys(JsonKeys& json);
      std::int32_t session = 0, sequence = 0, batches = 0;
    };
    std::vector<Confirmed> confirmed;
  };

  Account& account(const std::string& token);
  std::filesystem::path fileOf(const std::string& token) const;
  void save(const std::string& token);

  void login(Account& account, const AuthRequest& request, ResponseList& answers);
  void submit(Account& account, const JsonObject& batch, ResponseList& answers);
  void run(Account& account, const JsonObject& batch);
  void reward(Account& account);
  void surprise(ResponseList& answers);
  void confirm(Account& account, std::int32_t sequence, std::int32_t batches);
  bool isNext(Mischief how);  // and then it is done with
  Answer deliver(const ResponseList& answers);

  std::filesystem::path folder_;
  std::map<std::string, Account> accounts_;  // by token
  std::deque<Mischief> mischief_;
  std::int32_t newerContent_ = 0;  // versions above that of this program
};

}  // namespace quav
