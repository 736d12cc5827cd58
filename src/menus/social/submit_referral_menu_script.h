#pragma once

#include "ui/core/menu_script.h"

namespace quav {

// Takes the code of whoever has brought the player here, and thanks for it. Nobody looks at the code yet.
class SubmitReferralMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<SubmitReferralMenuScript>& type);
  void Init() override;
  void SubmitReferral();

 protected:
  void Pop() override;

 private:
  Ref<SceneObject> referralContent_, validationContent_;
};

}  // namespace quav
