#include "menus/mail/mail_contents_script.h"

#include "base/log.h"
#include "commands/mail/mail.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/toggle.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/landmarks/ui_piggybank.h"
#include "island/travelling.h"
#include "localization/vyk_localization.h"
#include "menus/hud/hud_script.h"
#include "menus/mail/mailbox_attachment_entry.h"
#include "menus/social/player_portrait.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/mail/gifts.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/placement.h"
#include "model/rules/roles.h"
#include "ui/actions/mail_gifts.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/confirmation_script.h"

namespace quav {
namespace {

// Somewhere there is a place for it, once the player has chosen one.
bool canBePlaced(ValidationCode code) {
  return code == ValidationCode::SUCCESS || code == ValidationCode::INVALID_LOCATION;
}

// A hammer is for one thing only. False when there is no piggy bank here.
bool leadToBank(const std::string& mailId, const std::string& attachmentId) {
  const Ref<Grid> grid = GameStateManager::Instance().grid;
  UIPiggybank* bank = grid ? grid->first<UIPiggybank>() : nullptr;
  if (!bank) return false;
  bank->collectMailId = mailId;
  bank->collectAttachmentId = attachmentId;
  UIManager::Instance()->PopAll();
  grid->DeselectEntity();
  return grid->AttemptSelectEntity(bank, true);
}

std::int32_t shownIsland() { return GameStateManager::Instance().GetCurrentIslandId(); }

}  // namespace

void MailContentsScript::describe(TypeBuilder<MailContentsScript>& type) {
  using Contents = MailContentsScript;
  type.base<Component>();
  type.needs<&Contents::senderLabel_, &Contents::subjectLabel_, &Contents::messageLabel_,
             &Contents::playerPortrait_, &Contents::tabs_, &Contents::attachmentsNotify_,
             &Contents::giftsHint_, &Contents::giftsPage_, &Contents::messageTab_, &Contents::attachmentsTab_,
             &Contents::tabHighlight_, &Contents::messageWidget_, &Contents::attachmentsWidget_,
             &Contents::attachmentGrid_, &Contents::trashButton_, &Contents::attachmentEntryTemplate_>();
  type.operation("Back", &Contents::Back);
  type.operation("Delete", &Contents::Delete);
}

void MailContentsScript::OnCreated() {
  messageTab_->changed.subscribe(this, [this](bool on) { showPage(!on); });
}

Mail* MailContentsScript::mail() const {
  Mailbox& mailbox = *GameServerState::Instance().activePlayer->mailbox;
  return mailbox.containsMailWithID(mailId_) ? &mailbox[mailId_] : nullptr;
}

// --- what it shows

bool MailContentsScript::DisplayMessage(const std::string& mailId, bool showAttachments) {
  mailId_ = mailId;
  Mail& mail = *this->mail();
  playerPortrait_->ShowPlayer(mail.senderImage);
  senderLabel_->setText(VykLocalization::getString(mail.senderName));
  subjectLabel_->setText(VykLocalization::getString(
      "LABEL_MAIL_SUBJECT", {{"{SUBJECT}", VykLocalization::getString(mail.subject)}}));
  messageLabel_->setText(VykLocalization::getString(mail.message));
  messageWidget_->resetPosition();

  attachmentGrid_->clear();
  for (const auto& [id, attachment] : mail.entities) {
    if (!findDefinition<EntityStatic>(attachment.dbId)) continue;
    auto& entry =
        attachmentEntryTemplate_->copy(scene(), &attachmentGrid_->object()).require<MailBoxAttachmentEntry>();
    entry.Init(id, attachment);
    entry.AttachmentSelected.subscribe(this, &MailContentsScript::collect);
  }
  attachmentGrid_->repositionAtOnce();
  attachmentsWidget_->resetPosition();
  const bool hasGifts = !attachmentGrid_->object().children().empty();
  enableTabs(hasGifts);
  const bool opensGifts = showAttachments && hasGifts;
  (opensGifts ? attachmentsTab_ : messageTab_)->setValue(true);
  showPage(opensGifts);
  refresh();
  return !std::exchange(mail.viewed, true);
}

void MailContentsScript::enableTabs(bool enabled) {
  if (std::exchange(tabsEnabled_, enabled) == enabled) return;
  for (const Ref<Toggle>& tab : {messageTab_, attachmentsTab_}) tab->setEnabled(enabled);
  setDarkened(*tabs_, !enabled);
}

void MailContentsScript::showPage(bool attachments) {
  messageWidget_->object().setActive(!attachments);
  giftsPage_->setActive(attachments);
  tabHighlight_->from = tabHighlight_->object().transform().position();
  tabHighlight_->to = (attachments ? attachmentsTab_ : messageTab_)->object().transform().position();
  tabHighlight_->playFromStart();
}

void MailContentsScript::refresh() {
  const Mail* mail = this->mail();
  if (!mail) return BackButtonPressed();
  for (auto* entry : attachmentGrid_->object().allInChildren<MailBoxAttachmentEntry>(Inactive::include)) {
    if (mail->attachmentExist(entry->attachmentId)) entry->Refresh(mail->getAttachment(entry->attachmentId));
  }
  const bool isFull = hasGifts(*mail);
  attachmentsNotify_->setActive(isFull);
  giftsHint_->setAlpha(isFull ? 1 : 0.5f);
  trashButton_->setUsable(!isFull);
}

// --- taking things out

void MailContentsScript::collect(MailBoxAttachmentEntry& entry) {
  const Mail* mail = this->mail();
  if (!mail || !mail->canCollectAttachment(entry.attachmentId)) return refresh();
  const Attachment attachment = mail->getAttachment(entry.attachmentId);
  const auto* definition = findDefinition<EntityStatic>(attachment.dbId);
  if (isPlaceable(definition)) return place(entry.attachmentId, attachment);
  if (attachment.dbId == tuning().piggybankHammer.Id() && leadToBank(mailId_, entry.attachmentId)) return;
  const auto refused = [definition](ValidationCode code) {
    return definition && tellRequiredLevel(code, definition->level);
  };
  const ActionOptions options{.source = &entry.object(), .showsQuantities = false, .refused = refused};
  Log::info("Collecting item to inventory.");
  act(takeOutOfMail(mailId_, entry.attachmentId), options);
  refresh();
}

void MailContentsScript::place(const std::string& attachmentId, const Attachment& attachment) {
  GameServerState& game = GameServerState::Instance();
  constexpr std::int32_t firstGrid = 0, anywhere = -1;
  const auto probe = game.command<GameMailCollect>(mailId_, attachmentId, shownIsland(), firstGrid, anywhere,
                                                   anywhere, false);
  const ValidationCode code = game.commandValidate(*probe);
  if (code == ValidationCode::INVALID_ISLAND) {
    startRoutine(placeElsewhere(attachmentId, attachment.dbId, attachment.islandId));
  } else if (canBePlaced(code)) {
    Log::info("Collecting item to grid.");
    GameStateManager::Instance().arrivals.BeginPlaceGiftOnIsland(mailId_, attachmentId, attachment.dbId,
                                                                 shownIsland());
  } else if (!tellRequiredLevel(code, findDefinition<EntityStatic>(attachment.dbId)->level)) {
    tellRefusal(code, *probe);
  }
}

Routine<> MailContentsScript::placeElsewhere(std::string attachmentId, std::int32_t entryId,
                                             std::int32_t islandId) {
  const auto* island = findDefinition<IslandStatic>(islandId);
  if (!island) co_return;
  const std::string question = VykLocalization::getString(
      "LABEL_GIFT_WRONG_ISLAND", {{"{ISLAND_NAME}", VykLocalization::getString(island->islandName)}});
  if (!co_await confirm(question) || !co_await openIsland(islandId)) co_return;
  GameStateManager::Instance().arrivals.BeginPlaceGiftOnIsland(mailId_, attachmentId, entryId, islandId);
}

// --- throwing it away

Routine<> MailContentsScript::ShowDeleteConfirmation() {
  if (!co_await confirm(VykLocalization::getString("CONFIRMATION_DELETE_MAIL"))) co_return;
  DestroyMail(mailId_);
  BackButtonPressed();
}

}  // namespace quav
