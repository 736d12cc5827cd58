#pragma once

#include "ui/core/menu_script.h"

namespace quav {

class Label;

// How many monsters have a bed on the island, and how many could still be put up.
class CastleMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<CastleMenuScript>& type);
  void Init() override;

 private:
  void showBeds();

  Ref<Label> bedsStat_, storageStat_, hint_;
};

}  // namespace quav
