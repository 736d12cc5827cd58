#include "ui/popups/tapjoy_notification_script.h"

#include "client/game_server_state.h"
#include "commands/mail/mail.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "localization/vyk_localization.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"
#include "ui/actions/mail_gifts.h"
#include "ui/actions/player_action.h"

namespace quav {

void TapjoyNotificationScript::describe(TypeBuilder<TapjoyNotificationScript>& type) {
  type.base<RewardItemPopupScript>();
  type.needs<&TapjoyNotificationScript::notificationText_>();
}

std::vector<std::pair<std::string, std::string>> TapjoyNotificationScript::collectable() const {
  Mailbox& own = *GameServerState::Instance().activePlayer->mailbox;
  std::vector<std::pair<std::string, std::string>> found;
  for (const auto& [mailId, mail] : mailbox->mail()) {
    for (const auto& [attachmentId, attachment] : mail.entities) {
      const bool isMoney = attachment.dbId == DiamondsID() || attachment.dbId == CoinsID();
      if (isMoney && own.containsMailWithID(mailId) && own[mailId].canCollectAttachment(attachmentId))
        found.emplace_back(mailId, attachmentId);
    }
  }
  return found;
}

void TapjoyNotificationScript::Show() {
  if (!mailbox || isFilled_ || isClosing()) return;
  isFilled_ = true;
  const auto rewards = collectable();
  if (rewards.empty()) return CloseMenu();
  InventoryEntityList sums;
  for (const std::int32_t currency : {DiamondsID(), CoinsID()}) {
    const auto sum = std::make_shared<InventoryEntity>(currency, 0);
    for (const auto& [mailId, attachmentId] : rewards) {
      const Attachment& reward = (*mailbox)[mailId].getAttachment(attachmentId);
      if (reward.dbId == currency) sum->count += reward.uncollected();
    }
    if (sum->count > 0) sums.push_back(sum);
  }
  notificationText_->setText(VykLocalization::getString("TAPJOY_REWARD_NOTIFICATION",
                                                        {{"{NUM_OFFERS}", std::to_string(rewards.size())}}));
  Init(sums);
}

void TapjoyNotificationScript::Pop() {
  RewardItemPopupScript::Pop();
  if (!mailbox) return;
  for (const auto& [mailId, attachmentId] : collectable()) {
    act(takeOutOfMail(mailId, attachmentId), {.source = &notificationText_->object()});
  }
}

}  // namespace quav
