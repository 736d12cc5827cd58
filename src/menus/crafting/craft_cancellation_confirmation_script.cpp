#include "menus/crafting/craft_cancellation_confirmation_script.h"

#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/crafting/queue_slot_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void CraftCancellationConfirmationScript::describe(TypeBuilder<CraftCancellationConfirmationScript>& type) {
  type.base<ConfirmationScript>();
  type.needs<&CraftCancellationConfirmationScript::itemSprite_>();
}

void CraftCancellationConfirmationScript::Init(const QueueSlotScript& slot) {
  queueSlot_ = slot;
  const EntityStatic& product = *slot.work()->product;
  Init(VykLocalization::getString("CONFIRMATION_CANCEL_CRAFT", {{"{ITEM_NAME}", nameOf(product)}}));
  showPicture(*itemSprite_, product.IconRef);
}

void CraftCancellationConfirmationScript::OnFrame() {
  ConfirmationScript::OnFrame();
  const bool waits = queueSlot_ && queueSlot_->work() && !queueSlot_->work()->hasBegun();
  if (!waits && !isClosing()) CloseMenu();
}

}  // namespace quav
