#pragma once

#include <memory>

#include "model/player/entities/inventory_entity.h"
#include "ui/core/menu_script.h"

namespace quav {

class Layout;
class ScrollView;
class Template;

// Shows what a structure has yielded, until the player collects it.
class RewardItemPopupScript : public MenuScript {
 public:
  static void describe(TypeBuilder<RewardItemPopupScript>& type);

  using MenuScript::Init;
  virtual void Init(const InventoryEntityList& rewards);  // but for experience
  virtual void CollectRewards();

  Event<> OnConfirmed;
  bool closePopup = true;  // when they are collected

  void OnFrame() override;

 protected:
  void Pop() override;

 private:
  std::shared_ptr<Template> RewardItemTemplate_;
  Ref<ScrollView> scrollView_;
  Ref<Layout> rewardGrid_;
  Ref<SceneObject> hint_;  // that there are cards to turn over, if it deals some
};

}  // namespace quav
