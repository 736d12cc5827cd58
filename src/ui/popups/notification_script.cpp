#include "ui/popups/notification_script.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/util/word_filter.h"
#include "localization/vyk_localization.h"
#include "ui/core/ui_manager.h"

namespace quav {

void NotificationScript::describe(TypeBuilder<NotificationScript>& type) {
  type.base<MenuScript>();
  type.needs<&NotificationScript::notificationText_>();
  type.fields<&NotificationScript::NotificationDismissed>();
  type.operation("PopNotification", &NotificationScript::PopNotification);
}

void NotificationScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
}

void NotificationScript::Init(const std::string& text) {
  Init();
  const std::string found = Localize_Get(text);
  SetText(found.empty() ? text : found);
}

void NotificationScript::SetText(const std::string& text) { notificationText_->setText(text); }

void NotificationScript::PopNotification() {
  wasRead_ = true;
  CloseMenu();
}

void NotificationScript::AndroidBackPressed() {
  wasRead_ = true;
  MenuScript::AndroidBackPressed();
}

void NotificationScript::Pop() {
  MenuScript::Pop();
  NotificationDismissed(*this);
  TransitionComplete();
}

Routine<> notify(std::string text) {
  const auto manager = UIManager::Instance();
  const Ref<NotificationScript> popup = manager ? manager->DisplayNotification(text) : nullptr;
  co_await until([popup] { return !popup || popup->isClosing(); });
}

bool refusesBadWords(const std::string& text) {
  const auto filter = WordFilter::Instance();
  if (!filter || !filter->IsBadString(text)) return false;
  UIManager::Instance()->DisplayNotification("ERROR_BAD_WORD");
  return true;
}

}  // namespace quav
