#pragma once

#include "ui/core/menu_script.h"

namespace quav {

class EntityStatic;
class SpriteWidget;

// A decoration is finished: shall it stand on the island now, or be stored? Closed without an answer, it
// stays where it is.
class CollectDecorationMenu final : public MenuScript {
 public:
  static void describe(TypeBuilder<CollectDecorationMenu>& type);

  using MenuScript::Init;
  void Init(const EntityStatic& decoration);
  void Place() { Submit(true); }
  void Store() { Submit(false); }
  void OnFrame() override { stayWhile(ConfirmationSubmitted.hasListeners()); }

  Event<bool> ConfirmationSubmitted;  // whether it is placed; the popup has closed by then

 protected:
  void Pop() override;

 private:
  void Submit(bool place);

  Ref<SpriteWidget> picture_;
};

}  // namespace quav
