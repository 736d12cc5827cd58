#include "menus/starchart/zodiac_board_buyout_confirmation.h"

#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/placeholders.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void ZodiacBoardBuyoutConfirmation::describe(TypeBuilder<ZodiacBoardBuyoutConfirmation>& type) {
  type.base<ConfirmationScript>();
  type.needs<&ZodiacBoardBuyoutConfirmation::sporeSprite_>();
}

void ZodiacBoardBuyoutConfirmation::Init(const EntityStatic& prize, std::int32_t diamonds) {
  std::string text = VykLocalization::getString("CONFIRMATION_ZODIAC_BOARD_BUYOUT");
  replaceAll(text, "{MONSTER_NAME}", nameOf(prize));
  replaceAll(text, "{DIAMOND_COUNT}", std::to_string(diamonds));
  ConfirmationScript::Init(text);
  showPicture(*sporeSprite_, prize);
}

}  // namespace quav
