#pragma once

#include <string>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Label;

// A message with one button.
class NotificationScript : public MenuScript {
 public:
  static void describe(TypeBuilder<NotificationScript>& type);

  void Init() override;
  void Init(const std::string& text);  // a localization key, or the text itself
  void SetText(const std::string& text);
  void PopNotification() { CloseMenu(); }

  Event<NotificationScript&> NotificationDismissed;  // however it is closed

 protected:
  void Pop() override;
  Label& notificationText() const { return *notificationText_; }

 private:
  Ref<Label> notificationText_;
};

// A message that the routine waits for: co_await notify("NOTIFICATION_VAULT_FULL");
Routine<> notify(std::string text);

}  // namespace quav
