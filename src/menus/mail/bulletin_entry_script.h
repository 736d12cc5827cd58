#pragma once

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

class Label;
class SceneObject;
class SpriteWidget;
struct NewsEntry;

// One thing on the bulletin board.
class BulletinEntryScript final : public Component {
 public:
  static void describe(TypeBuilder<BulletinEntryScript>& type);

  void Init(const NewsEntry& entry, bool isUnread);
  void ResetNotification(bool isUnread);

  Event<> pressed;

 private:
  void OnClick() { pressed(); }

  Ref<Label> titleLabel_, descriptionLabel_;
  Ref<SpriteWidget> icon_;
  Ref<SceneObject> notificationIcon_;
};

}  // namespace quav
