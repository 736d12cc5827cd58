#include "menus/monsters/retry_breed_confirmation_script.h"

#include "engine/scene/template.h"
#include "menus/monsters/monster_card.h"

namespace quav {

void RetryBreedConfirmationScript::describe(TypeBuilder<RetryBreedConfirmationScript>& type) {
  type.base<ConfirmationScript>();
  type.needs<&RetryBreedConfirmationScript::firstMonster_, &RetryBreedConfirmationScript::secondMonster_>();
}

void RetryBreedConfirmationScript::Init(const Monster& first, const Monster& second) {
  Init();
  firstMonster_->Show(first);
  secondMonster_->Show(second);
}

}  // namespace quav
