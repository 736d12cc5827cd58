#include "ui/actions/buying_missing_materials.h"

#include "commands/buying_missing.h"
#include "localization/vyk_localization.h"
#include "model/rules/coupons.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/buy_materials_confirmation_script.h"

namespace quav {

bool takesMaterials(ServerCommand& command) {
  return !std::ranges::all_of(command.cost(*GameServerState::Instance().activePlayer),
                              [](const auto& item) { return isCoins(*item) || isDiamonds(*item); });
}

Ref<ConfirmationScript> askToBuyMissing(const char* question, GameDiamondsBuyMissing& purchase) {
  const std::int32_t diamonds = purchase.offerDiamondCost(*GameServerState::Instance().activePlayer);
  const std::string price = std::to_string(diamonds);
  const std::string text =
      VykLocalization::getString(question, {{"{DIAMOND_QUANTITY}", price}, {"{DIAMOND_COST}", price}});
  const auto manager = UIManager::Instance();
  auto* popup = manager ? manager->DisplayBuyMaterials(text, *purchase.childCommand) : nullptr;
  if (popup) popup->showPrice(diamonds);
  return popup;
}

Routine<ActionResult> buyMissingMaterials(std::shared_ptr<ServerCommand> command, ActionOptions options,
                                          bool keepsTime) {
  GameServerState& game = GameServerState::Instance();
  const ActionResult refused{.code = ValidationCode::REQUIREMENTS_NOT_MET, .command = command};
  if (!takesMaterials(*command)) {
    tellRefusal(ValidationCode::INSUFFICIENT_CURRENCY, *command);
    co_return refused;
  }
  const auto purchase = game.command<GameDiamondsBuyMissing>(command);
  game.applyBestOffer(*purchase);
  // Nothing can be bought for nothing, which a sale makes of very little.
  if (purchase->offerDiamondCost(*game.activePlayer) == 0) purchase->setOffer(defaultOffer());
  const Ref<ConfirmationScript> popup = askToBuyMissing(options.purchaseText, *purchase);
  playErrorSound();
  if (!co_await answerOf(popup)) co_return refused;
  purchase->when = game.getTime();
  if (!keepsTime) command->when = purchase->when;
  options.promised = purchase;
  co_return act(purchase, options);
}

}  // namespace quav
