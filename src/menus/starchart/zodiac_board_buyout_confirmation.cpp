#include "menus/starchart/zodiac_board_buyout_confirmation.h"

#include "base/numbers.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void ZodiacBoardBuyoutConfirmation::describe(TypeBuilder<ZodiacBoardBuyoutConfirmation>& type) {
  type.base<ConfirmationScript>();
  type.needs<&ZodiacBoardBuyoutConfirmation::sporeSprite_>();
}

void ZodiacBoardBuyoutConfirmation::Init(const EntityStatic& prize, std::int32_t diamonds) {
  ConfirmationScript::Init(VykLocalization::getString(
      "CONFIRMATION_ZODIAC_BOARD_BUYOUT",
      {{"{MONSTER_NAME}", nameOf(prize)}, {"{DIAMOND_COUNT}", groupedNumber(diamonds)}}));
  showPicture(*sporeSprite_, prize);
}

}  // namespace quav
