#pragma once

#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class InventoryEntity;
class SpriteWidget;

// Says what is on its way to a friend.
class SkyboatHelpFriendPopup final : public MenuScript {
 public:
  static void describe(TypeBuilder<SkyboatHelpFriendPopup>& type);
  static SkyboatHelpFriendPopup* open(const std::string& owner, const InventoryEntity& item);

 protected:
  void Pop() override;

 private:
  Ref<Label> description_, itemCount_;
  Ref<SpriteWidget> itemSprite_;
};

}  // namespace quav
