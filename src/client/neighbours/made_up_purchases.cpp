#include "client/neighbours/made_up_purchases.h"

#include <algorithm>
#include <iterator>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/neighbours/made_up_letters.h"
#include "commands/inventory/tokens.h"
#include "commands/purchases/purchases.h"
#include "engine/assets/hash128.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

void pack(Mail& parcel, std::int32_t item, std::int64_t count) {
  Attachment& attachment = parcel.entities.add(std::to_string(parcel.entities.size()), {});
  attachment.dbId = item;
  attachment.amount = cut32(count);
}

Mail parcelOf(GameMakePurchase& purchase, const PurchasableItem& product) {
  Mail parcel;
  parcel.senderId = "IAP";
  parcel.autoCollect = true;
  parcel.subject = "SUBJECT_PURCHASE_RECEIPT";
  parcel.message = "MESSAGE_PURCHASE_RECEIPT";
  InventoryEntityList goods = purchase.reward(*GameServerState::Instance().activePlayer);
  if (goods.empty() && product.goods()) goods.push_back(product.goods());
  for (const InventoryEntityPtr& item : goods) pack(parcel, item->getDatabaseID(), item->count);
  RNG rng = RNG::create(RNG::createSeed());
  for (const auto& bag : purchase.offer().bonusItems) {
    // What is paid for must come, though something beside it belongs to a later version.
    LootBagStatic known;
    std::ranges::copy_if(bag->fixedItems, std::back_inserter(known.fixedItems), &LootBagItem::getStaticData);
    std::ranges::copy_if(bag->tableItems, std::back_inserter(known.tableItems), &LootBagItem::getStaticData);
    for (const LootBagItem& item : known.calculateItemList(rng, 1)) {
      pack(parcel, item.getDatabaseID(), item.count);
    }
  }
  return parcel;
}

}  // namespace

std::shared_ptr<ServerCommand> answerToReceipt(const GameVerifyPurchase& purchase,
                                               const PlayerState& player) {
  const auto answer = GameServerState::Instance().command<ResponseVerifyPurchase>();
  answer->deleteReceipt = true;
  answer->receipt = purchase.receipt.value_or("");
  const PurchasableItem* product =
      purchase.purchaseCommand
          ? StoreCatalogConfiguration::Instance().getItemById(purchase.purchaseCommand->purchaseId)
          : nullptr;
  const std::string mark = "-" + Hash128::of(answer->receipt).text();
  const auto isItsParcel = [&](const auto& mail) { return mail.first.ends_with(mark); };
  if (answer->receipt.empty()) {
    answer->message = "RECEIPT_EMPTY";
  } else if (!product) {
    answer->message = "RECEIPT_INVALID";
  } else if (player.mailbox && std::ranges::any_of(player.mailbox->mail(), isItsParcel)) {
    answer->message = "ALREADY_REWARDED";
  } else {
    Mail parcel = parcelOf(*purchase.purchaseCommand, *product);
    parcel.startTime = answer->when.getLong();
    parcel.id = mailKey(answer->when) + mark;
    answer->success = true;
    answer->mail = {std::move(parcel)};
  }
  return answer;
}

std::shared_ptr<ServerCommand> offerStarterPack(const PlayerState& player) {
  constexpr std::int32_t fromLevel = 4;
  const TokenStatic* token = tuning().starterPackToken.Object();
  if (!token || !player.info.tutorialComplete || player.info.level < fromLevel ||
      player.inventory.hasTimeStamp(token->timeStamp)) {
    return nullptr;
  }
  TokenBox box = player.tokenBox ? *player.tokenBox : TokenBox();
  for (const auto& [time, waiting] : box.getTokenDictionary()) {
    if (waiting.entityId == token->databaseId) return nullptr;
  }
  const ServerTime now = GameServerState::Instance().getTime();
  if (box.containsTokenWithID(now.getLong())) return nullptr;  // in a moment
  box.addToken({now, token->databaseId, 1});
  return GameServerState::Instance().command<ResponseTokensUpdate>(box);
}

}  // namespace quav
