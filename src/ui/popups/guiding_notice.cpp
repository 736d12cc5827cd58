#include "ui/popups/guiding_notice.h"

#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "ui/core/ui_manager.h"

namespace quav {

void GuidingNotice::describe(TypeBuilder<GuidingNotice>& type) {
  type.base<NotificationScript>();
  type.needs<&GuidingNotice::picture>();
  type.operation("ShowWay", &GuidingNotice::showWay);
}

GuidingNotice* GuidingNotice::show(std::string_view menu, const std::string& text,
                                   std::function<void()> way) {
  const auto manager = UIManager::Instance();
  auto* notice = manager ? manager->PushMenu<GuidingNotice>(menu, manager->frontPopupRoot.get()) : nullptr;
  if (!notice) return nullptr;
  notice->way_ = std::move(way);
  notice->Init(text);
  return notice;
}

void GuidingNotice::showWay() {
  const auto way = std::move(way_);
  UIManager::Instance()->PopAll();
  if (way) way();
}

}  // namespace quav
