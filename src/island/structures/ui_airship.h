#pragma once

#include "island/structures/ui_structure.h"

namespace quav {

class Quest;

// The dock of the airship, which brings an order, waits until it is packed or its time is up, and flies off.
// The animator beside it moves the object "Ship".
class UIAirship final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIAirship>& type);

  // --- the order
  const std::shared_ptr<Quest>& ActiveOrder();  // none while it is away
  bool HasActiveOrder() const;
  bool AirshipDocking() const;  // it is on its way here
  void RequestNewOrder() override;

  void InitOnGrid(GridObject& place) override;
  void Poll() override;
  bool CanSelect() const override { return AllowTouch; }
  void Select() override;
  void DisplayMenu() override;
  std::shared_ptr<ContextStatic> SelectedContext() const override;

  // Over the dock alone while no ship comes yet.
  Vec3 NotificationOffset() const override {
    return looksLocked() ? Vec3(0, 1, 0) : UIStructure::NotificationOffset();
  }
  void SetAnimSortingLayer(SortingLayer layer) override;
  void UpdateAnimSortOrder() override;
  void UpdateAnimFlip() override;

 protected:
  bool showsProgressBar() const override { return AirshipDocking(); }
  void UpdateCraftingProgress() override;
  void UpdateResultSlotContent() override {}

 private:
  void UpdateActiveOrder();
  void SkyboatArrived();
  void SkyboatDeparted();
  void setFlying(bool flying);
  Routine<> askForNewOrder();
  bool awaitsHelp();
  Routine<> takeHelp();

  std::shared_ptr<Quest> activeOrder_;
  bool initialLoad_ = true;  // until it has polled once
  bool isFlying_ = false;
  bool knowsHelp_ = false;  // what friends have brought for this order
  RoutineHandle takingHelp_;
  Ref<AnimRenderer2D> ship_;
  std::shared_ptr<AudioClip> arrivalSfx_, departureSfx_;
};

}  // namespace quav
