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
  void PopNotification();  // its button
  void AndroidBackPressed() override;

  Event<NotificationScript&> NotificationDismissed;  // however it is closed
  bool wasRead() const { return wasRead_; }          // closed by the player, and not swept away

 protected:
  void Pop() override;
  Label& notificationText() const { return *notificationText_; }

 private:
  Ref<Label> notificationText_;
  bool wasRead_ = false;
};

// A message that the routine waits for: co_await notify("NOTIFICATION_VAULT_FULL");
Routine<> notify(std::string text);

// Before a name or a message goes to where others read it: whether it may not, which the player is told.
bool refusesBadWords(const std::string& text);

}  // namespace quav
