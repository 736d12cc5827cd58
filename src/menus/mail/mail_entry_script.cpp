#include "menus/mail/mail_entry_script.h"

#include <ctime>

#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "localization/vyk_localization.h"
#include "menus/social/player_portrait.h"
#include "model/rules/mail/gifts.h"
#include "model/rules/mail/mail.h"

namespace quav {
namespace {

// As the device's clock showed it.
std::string sentDate(std::int64_t calendarMillis) {
  const auto seconds = static_cast<std::time_t>(calendarMillis / 1000);
  std::tm day{};
  localtime_r(&seconds, &day);
  const int hour = day.tm_hour % 12 == 0 ? 12 : day.tm_hour % 12;
  return fmt::format("{:02}/{:02}/{:04} {}:{:02} {}", day.tm_mday, day.tm_mon + 1, day.tm_year + 1900, hour,
                     day.tm_min, day.tm_hour < 12 ? "AM" : "PM");
}

}  // namespace

void MailEntryScript::describe(TypeBuilder<MailEntryScript>& type) {
  using Entry = MailEntryScript;
  type.base<Component>();
  type.needs<&Entry::senderLabel_, &Entry::subjectLabel_, &Entry::sentLabel_, &Entry::notificationIcon_,
             &Entry::attachmentButton_, &Entry::playerPortrait_>();
  type.operation("ViewMessage", &Entry::ViewMessage);
  type.operation("ViewAttachments", &Entry::ViewAttachments);
}

void MailEntryScript::Init(const Mail& mail) {
  mailId_ = mail.id;
  senderLabel_->setText(VykLocalization::getString(mail.senderName));
  subjectLabel_->setText(VykLocalization::getString(mail.subject));
  sentLabel_->setText(
      VykLocalization::getString("LABEL_MAIL_SENT_DATE", {{"{DATE}", sentDate(mail.startTime)}}));
  notificationIcon_->setActive(!mail.viewed);
  attachmentButton_->setActive(hasGifts(mail));
  playerPortrait_->ShowPlayer(mail.senderImage);
}

}  // namespace quav
