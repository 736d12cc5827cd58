#pragma once

#include <functional>

#include "ui/popups/notification_script.h"

namespace quav {

class SpriteWidget;

// News with a picture, and beside "Later" a button that leads to what it is about.
class GuidingNotice final : public NotificationScript {
 public:
  static void describe(TypeBuilder<GuidingNotice>& type);

  // Before everything else that is open; none where there are no menus.
  static GuidingNotice* show(std::string_view menu, const std::string& text, std::function<void()> way);

  Ref<SpriteWidget> picture;  // unless the template has one

 private:
  void showWay();

  std::function<void()> way_;  // which begins with all menus closed
};

}  // namespace quav
