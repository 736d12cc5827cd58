#pragma once

#include <memory>

#include "menus/options/option_page_script.h"

namespace quav {

class Layout;
class Template;

// Which news the icons over the island tell.
class NotificationPrefsMenuScript final : public OptionPageScript {
 public:
  static void describe(TypeBuilder<NotificationPrefsMenuScript>& type);
  void Init() override;

 private:
  std::shared_ptr<Template> notificationPrefToggleTemplate_;
  Ref<Layout> grid_;
};

}  // namespace quav
