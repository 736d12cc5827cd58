#include "menus/structures/upgrade_menu_script.h"

#include "client/game_server_state.h"
#include "commands/orders/ordering.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "island/grid/grid.h"
#include "island/structures/ui_structure.h"
#include "model/player/entities/structure.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/buy_materials_confirmation_script.h"
#include "ui/popups/listed_items.h"

namespace quav {

void UpgradeMenuScript::describe(TypeBuilder<UpgradeMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&UpgradeMenuScript::requirementGrid_, &UpgradeMenuScript::structureName_,
             &UpgradeMenuScript::fromLevel_, &UpgradeMenuScript::toLevel_,
             &UpgradeMenuScript::upgradeDescription_, &UpgradeMenuScript::requirement_>();
  type.operation("UpgradeStructure", &UpgradeMenuScript::UpgradeStructure);
}

UIStructure* UpgradeMenuScript::structure() const {
  return target && !isClosing() ? target->get<UIStructure>() : nullptr;
}

void UpgradeMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  const UIStructure* view = structure();
  const auto command = view ? view->UpgradeCommand() : nullptr;
  if (!command) {
    UIManager::Instance()->DisplayNotification("ERROR_MAX_LEVEL");
    return CloseMenu();
  }
  const std::int32_t level = view->InstanceItem()->getLevel();
  structureName_->setText(view->EntityName());
  fromLevel_->setText(std::to_string(level));
  toLevel_->setText(std::to_string(level + 1));
  upgradeDescription_->setText(view->CreateUpgradeDescription());
  showPrice(command);
  // The player may have bought something in a menu over this one.
  UIManager::Instance()->MenuPopped.subscribe(this, [this] {
    if (const auto now = structure() ? structure()->UpgradeCommand() : nullptr) showPrice(now);
  });
}

void UpgradeMenuScript::showPrice(const std::shared_ptr<ServerCommand>& command) {
  offered_ = command;
  requirementGrid_->clear();
  fillWithItems(*requirementGrid_, *requirement_,
                listed(command->cost(*GameServerState::Instance().activePlayer)));
}

Routine<> UpgradeMenuScript::upgrade() {
  const auto command = structure() ? structure()->UpgradeCommand() : nullptr;
  if (!command) co_return;
  // An order raises the level at once, a recipe when the structure has worked on it.
  const bool isOrder = dynamic_cast<const GameOrderComplete*>(command.get()) != nullptr;
  const ActionOptions options{.source = target.get(),
                              .promised = offered_,
                              .rewardsComeLater = !isOrder,
                              .refused = isMissingSomething};
  ActionResult done = act(command, options);
  if (isMissingSomething(done.code)) {
    if (!takesMaterials(*command)) {
      askForMoney(*command);
      co_return;
    }
    GameServerState::Instance().SendMetricEvent(
        "buy_missing", {{"reason", "upgrade"}, {"database_id", std::to_string(structure()->EntityId())}});
    done = co_await buyMissingMaterials(command, {.rewardsComeLater = !isOrder});
  }
  UIStructure* view = structure();
  if (view && done.code == ValidationCode::INVALID_OFFER) showPrice(view->UpgradeCommand());
  if (!done || !view) co_return;
  if (isOrder) view->OnUpgrade();
  view->Tick();
  const Ref<Grid> island = view->grid;
  island->DeselectEntity();  // and this menu closes
  island->AttemptSelectEntity(view);
}

// Whatever the answer, the player is done with the structure for now.
void UpgradeMenuScript::askForMoney(ServerCommand& command) {
  auto* question = UIManager::Instance()->DisplayBuyCurrency("ERROR_INSUFFICIENT_CURRENCY", command);
  if (!question) return;
  question->ConfirmationSubmitted.subscribe(this, [this](auto&, const auto&) {
    if (const UIStructure* view = structure()) view->grid->DeselectEntity();
  });
}

void UpgradeMenuScript::AndroidBackPressed() {
  const Ref<UIStructure> view = structure();
  MenuScript::AndroidBackPressed();
  if (view) view->grid->AttemptSelectEntity(view.get());
}

}  // namespace quav
