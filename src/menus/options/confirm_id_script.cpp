#include "menus/options/confirm_id_script.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/ui/button.h"

namespace quav {

void ConfirmIDScript::describe(TypeBuilder<ConfirmIDScript>& type) {
  type.base<ConfirmationScript>();
  type.needs<&ConfirmIDScript::idLabel_, &ConfirmIDScript::userConfirmInput_, &ConfirmIDScript::yesBtn_>();
}

void ConfirmIDScript::Init(const std::string& message, const std::string& id) {
  ConfirmationScript::Init(message);
  idLabel_->setText(id);
  yesBtn_->setUsable(false, Change::atOnce);
  userConfirmInput_->changed.subscribe(
      this, [this, id](const std::string& typed) { yesBtn_->setUsable(typed == id); });
}

}  // namespace quav
