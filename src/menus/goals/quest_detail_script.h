#pragma once

#include <memory>

#include "ui/core/menu_script.h"

namespace quav {

class Layout;
class Quest;
class Template;

// All that there is to say about a quest.
class QuestDetailScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<QuestDetailScript>& type);

  using MenuScript::Init;
  void Init(const Quest& quest);

 private:
  Ref<Label> questName_, fullDescription_;
  Ref<Layout> objectiveFrame_;
  std::shared_ptr<Template> objectiveTemplate_;
};

}  // namespace quav
