#pragma once

#include "ui/popups/confirmation_script.h"

namespace quav {

class QueueSlotScript;
class SpriteWidget;

// Asks whether something that waits in a queue shall not be made after all. That answers itself as soon as it
// has begun.
class CraftCancellationConfirmationScript final : public ConfirmationScript {
 public:
  static void describe(TypeBuilder<CraftCancellationConfirmationScript>& type);

  using ConfirmationScript::Init;
  void Init(const QueueSlotScript& slot);
  void OnFrame() override;

 private:
  Ref<const QueueSlotScript> queueSlot_;
  Ref<SpriteWidget> itemSprite_;
};

}  // namespace quav
