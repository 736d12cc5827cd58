#pragma once

#include "ui/popups/confirmation_script.h"

namespace quav {

class Monster;
class MonsterCard;

// Offers to breed the last pair again.
class RetryBreedConfirmationScript final : public ConfirmationScript {
 public:
  static void describe(TypeBuilder<RetryBreedConfirmationScript>& type);

  using ConfirmationScript::Init;
  void Init(const Monster& first, const Monster& second);

 private:
  Ref<MonsterCard> firstMonster_, secondMonster_;
};

}  // namespace quav
