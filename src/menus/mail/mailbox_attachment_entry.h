#pragma once

#include <string>

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

class Attachment;
class Button;
class Label;
class SceneObject;
class SpriteWidget;

// Something that came with a letter, and how much of it is still there.
class MailBoxAttachmentEntry final : public Component {
 public:
  static void describe(TypeBuilder<MailBoxAttachmentEntry>& type);

  void Init(const std::string& id, const Attachment& attachment);
  void Refresh(const Attachment& attachment);

  std::string attachmentId;  // in its letter
  Event<MailBoxAttachmentEntry&> AttachmentSelected;

 private:
  void OnClick() { AttachmentSelected(*this); }

  Ref<SpriteWidget> itemSprite_;
  Ref<Label> itemQuantity_;
  Ref<SceneObject> collectedObj_;
  Ref<Button> button_;
};

}  // namespace quav
