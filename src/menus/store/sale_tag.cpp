#include "menus/store/sale_tag.h"

#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "commands/entities/buying_entities.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/offer.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// Without an end it goes on.
bool isRunning(const Offer& offer) {
  const EventTimer window = offer.PersonalValidTime();
  return !window.end.isValid() || window.secondsRemaining() > 0;
}

std::int32_t percentOff(ServerCommand& command) {
  const auto* purchase = dynamic_cast<const GameEntityBuy*>(&command);
  PlayerState& player = *GameServerState::Instance().activePlayer;
  const InventoryEntityList price =
      purchase ? purchase->costWithStorage(player, false) : command.cost(player);
  if (price.empty()) return 0;
  if (isCoins(*price.front())) return 100 - command.offer().applyModGoldDown(100);
  if (isDiamonds(*price.front())) return 100 - command.offer().applyModDiamondDown(100);
  return 0;
}

}  // namespace

std::string saleText(const EntityStatic& entry, ServerCommand& command, const std::string& availableText) {
  const Offer& offer = command.offer();
  if (offer.isDefaultOffer() || !isRunning(offer)) return "";
  const bool isCraft = dynamic_cast<const GameCraftQueueAdd*>(&command);
  if (const std::int32_t percent = isCraft ? 0 : percentOff(command); percent != 0) {
    return VykLocalization::getString("LABEL_ENTITY_SALE_AMOUNT",
                                      {{"{PERCENT_VALUE}", std::to_string(percent)}});
  }
  const bool isUnlocked = entry.isLocked && offer.hasValidEntity(entry.getDatabaseID());
  return isUnlocked ? VykLocalization::getString(availableText) : "";
}

// --- GameEntitySaleTag

void GameEntitySaleTag::describe(TypeBuilder<GameEntitySaleTag>& type) {
  type.base<Component>();
  type.fields<&GameEntitySaleTag::availableText_>();
  type.needs<&GameEntitySaleTag::saleLabel_, &GameEntitySaleTag::timerLabel_>();
}

bool GameEntitySaleTag::IsVisible() const { return object().activeSelf(); }

void GameEntitySaleTag::DisplayOffer(const EntityStatic& entry, ServerCommand& command) {
  const std::string text = saleText(entry, command, availableText_);
  object().setActive(!text.empty());
  if (text.empty()) return;
  window_ = command.offer().PersonalValidTime();
  saleLabel_->setText(text);
  timerLabel_->setText("");
  Tick();
}

void GameEntitySaleTag::ShowAll(const SceneObject& list, bool visible) {
  for (const GameEntitySaleTag* tag : list.allInChildren<GameEntitySaleTag>()) {
    if (auto* fade = tag->object().get<TweenAlpha>()) fade->play(visible);
  }
}

void GameEntitySaleTag::OnFrame() {
  if (engine().time() >= nextTick_) Tick();
}

void GameEntitySaleTag::Tick() {
  nextTick_ = engine().time() + 0.5;
  if (!window_.end.isValid()) return;
  const std::int64_t left = window_.secondsRemaining();
  if (left >= 0) return timerLabel_->setText(Utils::FormatTimePXNFormat(left));
  object().setActive(false);
  OfferStatusChanged();
}

}  // namespace quav
