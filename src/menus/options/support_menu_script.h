#pragma once

#include "engine/scene/routine.h"
#include "menus/options/option_page_script.h"

namespace quav {

class Label;

// What the support asks for, answers to common questions, and the end of an account.
class SupportMenuScript final : public OptionPageScript {
 public:
  static void describe(TypeBuilder<SupportMenuScript>& type);

  void CopyId();  // to be pasted into a letter
  void ViewFAQ();
  void ContactSupport();
  void DeleteAccout();
  void OnStarted() override;

 private:
  Routine<> deleteAccount();

  Ref<Label> displayName_, vykId_, clientVersion_, contentVersion_;
};

}  // namespace quav
