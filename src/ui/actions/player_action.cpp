#include "ui/actions/player_action.h"

#include "base/enum_names.h"
#include "commands/buying_missing.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/offer.h"
#include "model/ports/interface_port.h"
#include "model/rules/coupons.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

namespace {

// The server has taken it back: the command would go on at the usual price.
bool hasLostOffer(const ServerCommand& command) {
  const std::int32_t id = command.OfferId();
  if (id > 0 && !findCoupon(id) && id != defaultOffer().getDatabaseID()) return true;
  const auto* purchase = dynamic_cast<const GameDiamondsBuyMissing*>(&command);
  return purchase && purchase->childCommand && hasLostOffer(*purchase->childCommand);
}

void tellNewPrice(ServerCommand& command) {
  const GameServerState& game = GameServerState::Instance();
  game.applyBestOffer(command);
  if (const auto* purchase = dynamic_cast<GameDiamondsBuyMissing*>(&command))
    game.applyBestOffer(*purchase->childCommand);
  const InventoryEntityList price = command.cost(*game.activePlayer);
  InterfacePort::current().DisplayNotification(
      price.empty()
          ? "ERROR_INVALID_OFFER"
          : VykLocalization::getString("ERROR_OFFER_OVER", {{"{PRICE}", amountText(*price.front())}}));
  playErrorSound();
}

}  // namespace

ActionResult act(const std::shared_ptr<ServerCommand>& command, const ActionOptions& options) {
  GameServerState& game = GameServerState::Instance();
  if (options.promised) {
    command->setOfferOf(*options.promised);
  } else {
    game.applyBestOffer(*command);
  }
  ActionResult done{
      .code = hasLostOffer(*command) ? ValidationCode::INVALID_OFFER : game.commandValidate(*command),
      .command = command};
  if (!done) {
    const bool isTold = options.refused && options.refused(done.code);
    if (isTold || !options.showsError) return done;
    const bool isBroken = options.promised && done.code == ValidationCode::INVALID_OFFER;
    isBroken ? tellNewPrice(*command) : tellRefusal(done.code, *command);
    return done;
  }
  // Both are worked out from the player as they are before.
  done.rewards = command->reward(*game.activePlayer);
  auto* purchase = dynamic_cast<GameDiamondsBuyMissing*>(command.get());
  done.costs = purchase ? purchase->combinedCost(*game.activePlayer) : command->cost(*game.activePlayer);
  game.commandExecute(command);
  HudPort& display = HudPort::current();
  if (options.showsGains) {
    if (!done.rewards.empty() && !options.rewardsComeLater)
      display.ItemsGained({{.items = done.rewards,
                            .source = options.source.get(),
                            .showsQuantities = options.showsQuantities}});
    if (!done.costs.empty()) display.ItemRemoved(done.costs);
  } else {
    display.TweenXp();  // experience flies from nowhere, so nobody else would show it
  }
  return done;
}

void tellRefusal(ValidationCode code, ServerCommand& command) {
  const std::string text = std::string("ERROR_") + nameOf(code);
  const auto manager = UIManager::Instance();
  if (code == ValidationCode::INSUFFICIENT_CURRENCY && manager) {
    manager->DisplayBuyCurrency(text, command);
  } else {
    InterfacePort::current().DisplayNotification(text);
  }
  playErrorSound();
}

bool tellRequiredLevel(ValidationCode code, std::int32_t level) {
  if (code != ValidationCode::INSUFFICIENT_LEVEL) return false;
  InterfacePort::current().DisplayNotification(
      VykLocalization::getString("ERROR_REQUIRED_LEVEL", {{"{REQUIRED_LEVEL}", std::to_string(level)}}));
  playErrorSound();
  return true;
}

void playErrorSound() {
  if (const auto& data = AllData::Instance()) {
    AudioManager::PlaySound(data->menuData.SoundError, AudioManager::SoundContext::ANY);
  }
}

}  // namespace quav
