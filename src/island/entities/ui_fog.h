#pragma once

#include "island/entities/ui_game_entity.h"
#include "ui/popups/notification_island_unlock.h"

namespace quav {

class GridChunk;

// The fog over a locked area of an island. A tap tells the level at which the area opens.
class UIFog final : public UIGameEntity {
 public:
  static void describe(TypeBuilder<UIFog>& type);

  void OnStarted() override;
  void Select() override;
  void Deselect() override;
  void DisplayMenu() override;

 private:
  FogOwner owner_ = FogOwner::None;  // chooses the popup's picture
  std::string unlockText_;
  Ref<GridChunk> chunk_;
  Ref<NotificationIslandUnlock> notificationScript_;
};

}  // namespace quav
