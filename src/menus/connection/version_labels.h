#pragma once

#include "engine/scene/component.h"

namespace quav {

class Label;

// Which build this is, for whoever reports something. What is not known is not shown.
class ClientVersionLabel final : public Component {
 public:
  static void describe(TypeBuilder<ClientVersionLabel>& type);
  void OnStarted() override;

 private:
  Ref<Label> versionLabel_, buildLabel_;
};

class SVNRevisionLabel final : public Component {
 public:
  static void describe(TypeBuilder<SVNRevisionLabel>& type);
  void OnStarted() override;

 private:
  Ref<Label> label_;
};

}  // namespace quav
