#include "menus/airship/skyboat_help_friend_popup.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/social/player_names.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/entities/inventory_entity.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void SkyboatHelpFriendPopup::describe(TypeBuilder<SkyboatHelpFriendPopup>& type) {
  type.base<MenuScript>();
  type.needs<&SkyboatHelpFriendPopup::description_, &SkyboatHelpFriendPopup::itemCount_,
             &SkyboatHelpFriendPopup::itemSprite_>();
}

SkyboatHelpFriendPopup* SkyboatHelpFriendPopup::open(MenuScript& sender, const std::string& owner,
                                                     const InventoryEntity& item) {
  const auto manager = UIManager::Instance();
  auto* popup = manager->PushMenu<SkyboatHelpFriendPopup>("menu_airship_friend_help_popup",
                                                          manager->frontPopupRoot.get());
  if (!popup) return nullptr;
  popup->sender_ = sender;
  popup->stayWhile(true);
  popup->description_->setText(
      VykLocalization::getString("LABEL_SKYBOAT_SENDING", {{"{USER}", playerName(owner)}}));
  popup->itemCount_->setText("x " + std::to_string(item.count));
  if (const EntityStatic* entry = item.entity) showPicture(*popup->itemSprite_, entry->IconRef);
  return popup;
}

void SkyboatHelpFriendPopup::Pop() {
  MenuScript::Pop();
  TransitionComplete();
}

}  // namespace quav
