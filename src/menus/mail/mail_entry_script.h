#pragma once

#include <string>

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

class Label;
class Mail;
class PlayerPortrait;

// A letter in the list: who has sent it, what it is about and when it came.
class MailEntryScript final : public Component {
 public:
  static void describe(TypeBuilder<MailEntryScript>& type);

  void Init(const Mail& mail);

  Event<std::string, bool> MessageSelected;  // its id, and whether its gifts are wanted

 private:
  void ViewMessage() { MessageSelected(mailId_, false); }
  void ViewAttachments() { MessageSelected(mailId_, true); }

  std::string mailId_;
  Ref<Label> senderLabel_, subjectLabel_, sentLabel_;
  Ref<SceneObject> notificationIcon_;  // not read yet
  Ref<SceneObject> attachmentButton_;  // something is left to be collected
  Ref<PlayerPortrait> playerPortrait_;
};

}  // namespace quav
