#include "menus/mail/bulletin_entry_script.h"

#include "client/local/bulletin_list.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "services/ads/local_ads.h"

namespace quav {

void BulletinEntryScript::describe(TypeBuilder<BulletinEntryScript>& type) {
  using Entry = BulletinEntryScript;
  type.base<Component>();
  type.needs<&Entry::titleLabel_, &Entry::descriptionLabel_, &Entry::icon_, &Entry::notificationIcon_>();
  type.operation("OnClick", &Entry::OnClick);
}

void BulletinEntryScript::Init(const NewsEntry& entry, bool isUnread) {
  titleLabel_->setText(entry.nativeAd.title);
  descriptionLabel_->setText(entry.nativeAd.description);
  showAdPicture(*icon_, entry.nativeAd.iconImagePath);
  ResetNotification(isUnread);
}

void BulletinEntryScript::ResetNotification(bool isUnread) { notificationIcon_->setActive(isUnread); }

}  // namespace quav
