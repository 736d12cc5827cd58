#include "menus/mail/mailbox_attachment_entry.h"

#include "base/numbers.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/rules/mail/attachment.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void MailBoxAttachmentEntry::describe(TypeBuilder<MailBoxAttachmentEntry>& type) {
  using Entry = MailBoxAttachmentEntry;
  type.base<Component>();
  type.fields<&Entry::button_>();
  type.needs<&Entry::itemSprite_, &Entry::itemQuantity_, &Entry::collectedObj_>();
  type.operation("OnClick", &Entry::OnClick);
}

void MailBoxAttachmentEntry::Init(const std::string& id, const Attachment& attachment) {
  attachmentId = id;
  object().setName("Gift " + id);
  const auto* entry = findDefinition<EntityStatic>(attachment.dbId);
  if (entry) {
    showPicture(*itemSprite_, *entry);
    ApplyProperties(entry->fontProperties, *itemQuantity_);
  }
  Refresh(attachment);
}

void MailBoxAttachmentEntry::Refresh(const Attachment& attachment) {
  const bool isCollected = attachment.allCollected();
  const std::int32_t quantity = isCollected ? attachment.amount : attachment.uncollected();
  itemQuantity_->setText(quantity < 2 ? "" : "x" + groupedNumber(quantity));
  const Color color = isCollected ? Color(0.5f, 0.5f, 0.5f, 1) : Color(1, 1, 1, 1);
  itemSprite_->setColor(color);
  itemQuantity_->setColor(color);
  collectedObj_->setActive(isCollected);
  button_->setUsable(!isCollected);
}

}  // namespace quav
