#pragma once

#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class InventoryEntity;
class SpriteWidget;

// Says what is on its way to a friend. It has no button, and goes with the menu that sends at the latest.
class SkyboatHelpFriendPopup final : public MenuScript {
 public:
  static void describe(TypeBuilder<SkyboatHelpFriendPopup>& type);
  static SkyboatHelpFriendPopup* open(MenuScript& sender, const std::string& owner,
                                      const InventoryEntity& item);
  void OnFrame() override { stayWhile(static_cast<bool>(sender_)); }

 protected:
  void Pop() override;

 private:
  Ref<MenuScript> sender_;
  Ref<Label> description_, itemCount_;
  Ref<SpriteWidget> itemSprite_;
};

}  // namespace quav
