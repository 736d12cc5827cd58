#pragma once

#include "ui/core/menu_script.h"

namespace quav {

struct PurchaseProgress;

// A menu that sells for real money. A panel before it tells how far a purchase is; the player need not wait
// for the end.
class IAPMenu : public MenuScript {
 public:
  static void describe(TypeBuilder<IAPMenu>& type);
  void Init() override;
  void DismissSuccess();  // the same for a failure
  void showProgress(const PurchaseProgress& progress);
  void OnDestroyed() override;

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }
  virtual void onPurchaseVerified(const std::string& /*productId*/) {}
  bool isTelling() const;  // of a purchase that goes on, or of an end that the player has not dismissed

 private:
  std::string metric_;  // the event that tells of its coming and going, without "_open" and "_close"
  Ref<SceneObject> blocker_, waiting_, success_, failure_;
  Ref<Label> blockerMessage_;
};

}  // namespace quav
