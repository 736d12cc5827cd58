#include "menus/goals/quest_detail_script.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "localization/vyk_localization.h"
#include "menus/goals/quest_objectives.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"

namespace quav {

void QuestDetailScript::describe(TypeBuilder<QuestDetailScript>& type) {
  using Menu = QuestDetailScript;
  type.base<MenuScript>();
  type.needs<&Menu::questName_, &Menu::fullDescription_, &Menu::objectiveFrame_, &Menu::objectiveTemplate_>();
}

void QuestDetailScript::Init(const Quest& quest) {
  MenuScript::Init();
  questName_->setText(titleOf(*quest.data));
  fullDescription_->setText(Localize_Get(quest.data->description));
  const QuestLog log = quest.log.value_or(QuestLog());
  showObjectives(*objectiveFrame_, *objectiveTemplate_, *quest.data, &log, JoinedParts::standAlone);
}

}  // namespace quav
