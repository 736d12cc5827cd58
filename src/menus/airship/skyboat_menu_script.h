#pragma once

#include <memory>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Layout;
class Quest;
class SkyboatOrderEntry;
class Template;
class UIAirship;

// What the airship wants and who packs it, or when it will be here. The target is the view of its dock.
class SkyboatMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<SkyboatMenuScript>& type);
  void Init() override;
  void OnFrame() override;

 private:
  // As the airship's own: it changes while the menu is open.
  enum class Phase { none, awaiting, receiving, order };
  Phase phase() const;
  void show(Phase phase);
  void showTimes();

  Routine<> DisplayOrder();
  Routine<> refreshMarket();
  void UpdateOrderStatus();
  int OrdersComplete() const;

  void orderDropped(SkyboatOrderEntry& entry);
  Routine<> AttemptCompleteOrder(Ref<SkyboatOrderEntry> entry);
  void collectWhenPacked();

  UIAirship& airship() const;

  Phase phase_ = Phase::none;
  std::shared_ptr<Quest> order_;
  RoutineHandle listing_;

  std::shared_ptr<Template> orderEntryTemplate_, rewardTemplate_;
  Ref<SceneObject> fullOrder_, awaitingOrder_, receivingOrder_, loadingSpinner_, chest_;
  Ref<Layout> orderGrid_, rewardTable_;
  Ref<Label> orderStatusLabel_, departsLabel_, arrivalTimer_;
};

}  // namespace quav
