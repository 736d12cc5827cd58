#pragma once

#include <memory>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Label;
class Layout;
class ServerCommand;
class Template;
class UIStructure;

// What it takes to raise a structure by a level, and what comes of it. The target is the structure's view.
class UpgradeMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<UpgradeMenuScript>& type);
  void Init() override;

  void UpgradeStructure() { startRoutine(upgrade()); }
  void AndroidBackPressed() override;  // back to the structure

 private:
  UIStructure* structure() const;  // none once the island has been made anew
  void showPrice(const std::shared_ptr<ServerCommand>& command);
  Routine<> upgrade();
  void askForMoney(ServerCommand& command);

  std::shared_ptr<const ServerCommand> offered_;  // at the price that is shown
  std::shared_ptr<Template> requirement_;
  Ref<Layout> requirementGrid_;
  Ref<Label> structureName_, fromLevel_, toLevel_, upgradeDescription_;
};

}  // namespace quav
