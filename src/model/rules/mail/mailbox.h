#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

#include "model/player/server_time.h"
#include "model/rules/mail/mail.h"

namespace quav {

// The player's messages from the game's servers, by their keys.
class Mailbox {
 public:
  Mailbox() = default;
  Mailbox(int dataFormat, const JsonObject& json);  // empty for an object over nothing
  JsonObject toJson() const;

  const std::map<std::string, Mail>& mail() const { return mails; }
  Mail& operator[](const std::string& id);  // throws when there is none
  bool containsMailWithID(const std::string& id) const { return mails.contains(id); }
  void addMail(Mail mail);  // takes the place of one with the same key
  void removeMail(const std::string& id) { mails.erase(id); }

  std::string getLastMailId() const { return mails.empty() ? "" : mails.rbegin()->first; }
  std::int32_t numMail() const { return static_cast<std::int32_t>(mails.size()); }
  std::int32_t getNewMailCount() const;  // not yet opened
  bool hasUncollectedMail() const;
  bool hasNews() const { return hasUncollectedMail() || getNewMailCount() > 0; }

  ServerTime lastCheckedAutoCollect;  // when the newest mail began that came from the server

 private:
  std::map<std::string, Mail> mails;
};

}  // namespace quav
