#pragma once

#include <cstdint>

#include "ui/popups/confirmation_script.h"

namespace quav {

class EntityStatic;
class SpriteWidget;

// Offers the last prize of a star chart whose time is over.
class ZodiacBoardBuyoutConfirmation final : public ConfirmationScript {
 public:
  static void describe(TypeBuilder<ZodiacBoardBuyoutConfirmation>& type);

  using ConfirmationScript::Init;
  void Init(const EntityStatic& prize, std::int32_t diamonds);

 private:
  Ref<SpriteWidget> sporeSprite_;
};

}  // namespace quav
