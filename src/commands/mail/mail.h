#pragma once

#include "commands/gift_command.h"

namespace quav {

class Mail;
class Mailbox;

// The player takes one attachment out of a mail, or as much of it as there is room for.
struct GameMailCollect : Command<315, "mail_collect", GiftCommand> {
  bool worksOnVisits() const override { return true; }
  auto fields() { return std::tie(mailId, attachmentId, islandId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("mail", mailId);
    json.key("attachment", attachmentId);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::string mailId;
  std::string attachmentId;

 private:
  Mail* findMail(const PlayerState& player) const;  // none when there is nothing to take any more
};

struct GameMailDelete : Command<317, "mail_delete"> {
  auto fields() { return std::tie(mailId); }
  void ownKeys(JsonKeys& json) override { json.key("mail", mailId); }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState&, MetricsData&) override {}  // the next mailbox comes without it

  std::string mailId;
};

// Tells the server what the player has read.
struct GameMailView : Command<314, "mail_view", ServerRequestCommand> {
  auto fields() { return std::tie(viewedMail); }
  void ownKeys(JsonKeys& json) override { json.key("mail", viewedMail); }

  std::string viewedMail;  // as viewedMailOf gives it
};
std::string viewedMailOf(const Mailbox& mailbox);  // ids, with a comma after each

struct GameMailRefresh : Command<319, "mail_refresh", ServerRequestCommand> {
  bool isAwaited() const override { return true; }
  bool worksOnVisits() const override { return true; }
};

// --- what the server answers

class MailboxResponse : public ServerCommandResponse {
 public:
  auto fields() { return std::tie(mailbox); }
  void kindKeys(JsonKeys& json) override;

  std::shared_ptr<Mailbox> mailbox;
};

struct ResponseMailView : Command<316, "mail_view_response", MailboxResponse> {
  void internalProcess(PlayerState&, MetricsData&) override {}
};

struct ResponseMailRefresh : Command<320, "mail_refresh_response", MailboxResponse> {
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
};

}  // namespace quav
