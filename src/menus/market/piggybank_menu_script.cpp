#include "menus/market/piggybank_menu_script.h"

#include <algorithm>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/inventory/piggybank.h"
#include "commands/mail/mail.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "island/game_state_manager.h"
#include "island/landmarks/ui_piggybank.h"
#include "localization/vyk_localization.h"
#include "menus/hud/hud_script.h"
#include "menus/purchases/buying_products.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/mail_gifts.h"
#include "ui/actions/piggybank.h"
#include "ui/core/ui_manager.h"

namespace quav {

void PiggybankMenuScript::describe(TypeBuilder<PiggybankMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&PiggybankMenuScript::diamondAmount_, &PiggybankMenuScript::hint_, &PiggybankMenuScript::buy_,
             &PiggybankMenuScript::buyLabel_>();
  type.operation("PurchasePiggybank", &PiggybankMenuScript::PurchasePiggybank);
}

void PiggybankMenuScript::Init() {
  MenuScript::Init();
  const auto manager = UIManager::Instance();
  if (manager && manager->hud) {
    manager->hud->ItemQuantityModified.subscribe(this, [this](const InventoryEntityList& changed) {
      const auto matters = [](const InventoryEntityPtr& item) {
        return item->getDatabaseID() == tuning().piggybankCoin.Id() ||
               item->getDatabaseID() == tuning().piggybankHammer.Id();
      };
      if (!isClosing() && std::ranges::any_of(changed, matters)) populate();
    });
  }
  GameStateManager::Instance().PlayerStateSynced.subscribe(this, &PiggybankMenuScript::populate);
  if (auto* bank = target ? target->get<UIPiggybank>() : nullptr) {
    mailId_ = std::exchange(bank->collectMailId, "");
    attachmentId_ = std::exchange(bank->collectAttachmentId, "");
  }
  populate();
}

// --- what the button does

std::shared_ptr<ServerCommand> PiggybankMenuScript::hammerInMail() const {
  if (mailId_.empty() || attachmentId_.empty()) return nullptr;
  GameServerState& game = GameServerState::Instance();
  const auto mail = takeOutOfMail(mailId_, attachmentId_);
  game.applyBestOffer(*mail);
  const auto isHammer = [](const InventoryEntityPtr& item) {
    return item->getDatabaseID() == tuning().piggybankHammer.Id();
  };
  return std::ranges::any_of(mail->reward(*game.activePlayer), isHammer) ? mail : nullptr;
}

PiggybankMenuScript::Choice PiggybankMenuScript::choice() const {
  GameServerState& game = GameServerState::Instance();
  const auto mail = hammerInMail();
  const auto breaking = piggybankCommand(mail ? mailId_ : "");
  const ValidationCode code = game.commandValidate(*breaking);
  if (code == ValidationCode::INVALID_COST_LIST) {
    if (mail) return {"PIGGYBANK_KEEP_HAMMER", "PIGGYBANK_FILLING", {mail}};
    return {"TEMP_EMPTY", "PIGGYBANK_FILLING"};
  }
  if (mail) return {"TEMP_COLLECT", "PIGGYBANK_READY", {mail, breaking}};
  if (code == ValidationCode::SUCCESS) return {"TEMP_COLLECT", "PIGGYBANK_READY", {breaking}};
  const auto hammers = StoreCatalogConfiguration::Instance().getItemsById(tuning().piggybankHammer.Id());
  if (hammers.empty()) return {"TEMP_TOTALLY_BROKEN", "PIGGYBANK_NO_HAMMER"};
  return {"TEMP_BUY", "PIGGYBANK_NEEDS_HAMMER", {}, hammers.front()};
}

void PiggybankMenuScript::populate() {
  Choice now = choice();
  diamondAmount_->setText(groupedNumber(diamondsFrom(*piggybankCommand())));
  hint_->setText(Localize_Get(now.hint));
  buyLabel_->setText(Localize_Get(now.button));
  buy_->setUsable(!now.commands.empty() || now.product, Change::atOnce);
  commandsToRun_ = std::move(now.commands);
  product_ = now.product;
}

// It comes by mail, and breaks the bank at once.
Routine<> PiggybankMenuScript::buyHammer() {
  co_await buyForMoney(*product_);
  CloseMenu();
}

// Each is asked again, because the one before may have brought the hammer, and what it needs may have gone.
void PiggybankMenuScript::PurchasePiggybank() {
  if (isClosing()) return;
  if (product_) {
    startRoutine(buyHammer());
    return;
  }
  GameServerState& game = GameServerState::Instance();
  for (const auto& command : std::exchange(commandsToRun_, {})) {
    if (game.commandValidate(*command) == ValidationCode::SUCCESS) game.commandExecute(command);
  }
  CloseMenu();
}

}  // namespace quav
