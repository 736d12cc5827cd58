#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "foundation/content/object_ref.h"

namespace quav {

class DraggableUIElement;
class EntityStatic;
class Label;
class ScrollView;
class SpriteWidget;

// A catalogue entry in a list: its picture, and whatever else that list shows of it. Templates leave out what
// they never show.
class UIEntityEntry : public Component {
 public:
  struct VisibleArgs {
    bool showCount = false, showSprite = false, showCancel = false, showName = false, showTime = false;
  };

  static void describe(TypeBuilder<UIEntityEntry>& type);

  virtual void Init(const EntityStatic* entity, VisibleArgs args);
  virtual void SetVisibility(VisibleArgs args);
  virtual void Clear();

  void SetQuantity(std::int64_t quantity);
  void SetWarningQuantity(std::int64_t quantity);  // above it the count is coloured; below 0 it never is
  void SetSprite(const SpriteRef& picture);
  void SetName(const std::string& name);
  void SetTime(const std::string& time);
  void SetScrollView(ScrollView* scrollView);
  void SetReparentTarget(SceneObject* target);
  void Show(bool visible);
  void CleanUp();  // of the picture, which may be elsewhere

  void OnClick() { ItemClicked(entityStatic, quantity); }
  void OnCancel() { ItemCancelled(entityStatic, quantity); }

  Event<const EntityStatic*, std::int64_t, DraggableUIElement&> ItemGrabbed, ItemDropped;
  Event<const EntityStatic*, std::int64_t> ItemClicked, ItemCancelled;

  const EntityStatic* entityStatic = nullptr;
  std::int64_t quantity = 0;
  Ref<DraggableUIElement> draggable;

 private:
  void RefreshColor();

  Ref<SceneObject> entryRoot_, itemSpriteRoot_, countRoot_, NameRoot_, timeRoot_, cancelRoot_;
  Ref<SpriteWidget> itemSprite_;
  Ref<Label> countLabel_, NameLabel_, timeLabel_;
  Color originalColor_, warningColor_{1, 0.48f, 0.42f, 1};
  std::optional<Color> countColor_;  // the one of them that the count has
  std::string countText_ = "{0}";    // where the number goes
  std::int64_t warningQuantity_ = -1;
};

// A place for one entry that the player chooses. While it is empty it shows what belongs there.
class UIFragmentEntry final : public UIEntityEntry {
 public:
  static void describe(TypeBuilder<UIFragmentEntry>& type);
  void SetVisibility(VisibleArgs args) override;

 private:
  Ref<SceneObject> switchRoot_;
};

}  // namespace quav
