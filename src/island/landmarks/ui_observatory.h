#pragma once

#include <memory>

#include "island/structures/ui_structure.h"

namespace quav {

// The way to the star chart. It tells of a free throw, or of dice that the player has.
class UIObservatory final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIObservatory>& type);

  void CreateNotificationObject() override;
  void DisplayMenu() override;
  void Gaze();

 protected:
  void UpdateCraftingProgress() override;

 private:
  std::shared_ptr<Template> notificationTemplate_, dailySpinNotificationTemplate_;
  const Template* shownNotification_ = nullptr;
};

}  // namespace quav
