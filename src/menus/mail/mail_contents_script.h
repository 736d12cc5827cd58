#pragma once

#include <memory>
#include <string>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Attachment;
class Button;
class Label;
class Layout;
class Mail;
class MailBoxAttachmentEntry;
class PlayerPortrait;
class ScrollView;
class Template;
class Toggle;
class TweenPosition;

// One letter: what it says, and what came with it. A tap on a gift takes it; what needs a place on an island
// comes into the player's hand.
class MailContentsScript final : public Component {
 public:
  static void describe(TypeBuilder<MailContentsScript>& type);

  bool DisplayMessage(const std::string& mailId,
                      bool showAttachments);  // whether it is read for the first time

  Event<> BackButtonPressed;
  Event<std::string> DestroyMail;  // the player wants it gone

  void OnCreated() override;

 private:
  Mail* mail() const;             // none when it is gone
  void enableTabs(bool enabled);  // without gifts there is but one page
  void showPage(bool attachments);
  void refresh();
  void collect(MailBoxAttachmentEntry& entry);
  void place(const std::string& attachmentId, const Attachment& attachment);
  Routine<> placeElsewhere(std::string attachmentId, std::int32_t entryId, std::int32_t islandId);
  Routine<> ShowDeleteConfirmation();
  void Delete() { startRoutine(ShowDeleteConfirmation()); }
  void Back() { BackButtonPressed(); }

  std::string mailId_;
  bool tabsEnabled_ = true;

  std::shared_ptr<Template> attachmentEntryTemplate_;
  Ref<Label> senderLabel_, subjectLabel_, messageLabel_, giftsHint_;
  Ref<PlayerPortrait> playerPortrait_;
  Ref<SceneObject> tabs_, attachmentsNotify_, giftsPage_;
  Ref<Toggle> messageTab_, attachmentsTab_;
  Ref<TweenPosition> tabHighlight_;
  Ref<ScrollView> messageWidget_, attachmentsWidget_;
  Ref<Layout> attachmentGrid_;
  Ref<Button> trashButton_;
};

}  // namespace quav
