#include "commands/mail/mail.h"

#include <algorithm>

#include "model/catalogue/entities/entity_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/metrics_data.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/orders.h"
#include "model/rules/placement.h"
#include "model/rules/quests/arrival_events.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/space.h"

namespace quav {
namespace {

bool isForVault(const EntityStatic& entry) { return entry.storeVisible || entry.inventoryVisible; }

// Of what the vault holds, only as much as fits.
std::int32_t itemsToTake(const PlayerState& player, const EntityStatic& entry, const Attachment& attachment) {
  const std::int32_t left = attachment.uncollected();
  if (!isForVault(entry)) return left;
  const std::int32_t room = player.inventory.calcRemainingTotalSpace(entry, getPlayerInventoryLimit(player));
  return std::clamp(room, 0, std::max(left, 0));
}

WorldEntityPtr unpack(PlayerState& player, const EntityStatic& entry, const Attachment& attachment) {
  if (entry.getType() == EntityType::MONSTER) {
    const MonsterPtr monster = createMonster(player, entry, attachment.level, 0);
    monster->internalFlags = attachment.flags;
    player.updateRecipeList(entry.getDatabaseID());
    return monster;
  }
  WorldEntityPtr entity = improvedCreateEntityInstanceFromStatic(player, entry, attachment.flags,
                                                                 attachment.level, attachment.slots);
  if (const auto* structure = dynamic_cast<const Structure*>(entity.get()))
    giveNextOrder(player, *structure, 0);
  return entity;
}

}  // namespace

// --- GameMailCollect

Mail* GameMailCollect::findMail(const PlayerState& player) const {
  if (!player.mailbox || !player.mailbox->containsMailWithID(mailId)) return nullptr;
  Mail& mail = (*player.mailbox)[mailId];
  return mail.canCollectAttachment(attachmentId) ? &mail : nullptr;
}

ValidationCode GameMailCollect::checkValidity(PlayerState& player) {
  const bool hasMail = player.mailbox && player.mailbox->containsMailWithID(mailId);
  if (!hasMail || !(*player.mailbox)[mailId].attachmentExist(attachmentId))
    return ValidationCode::NO_ITEMS_FOUND;
  const Attachment& attachment = (*player.mailbox)[mailId].getAttachment(attachmentId);
  const auto* entry = findDefinition<EntityStatic>(attachment.dbId);
  if (!entry) return ValidationCode::UNKNOWN_FAILURE;
  if (attachment.allCollected()) return ValidationCode::ALREADY_COLLECTED;
  if (player.info.level < entry->level) return ValidationCode::INSUFFICIENT_LEVEL;
  if (attachment.islandId != 0 && attachment.islandId != islandId) return ValidationCode::INVALID_ISLAND;
  if (isPlaceable(entry)) return checkSpot(player, *entry);
  if (entry->getType() != EntityType::GENERIC) return ValidationCode::INCORRECT_OBJECT_TYPE;
  const bool isFull = isForVault(*entry) && itemsToTake(player, *entry, attachment) < 1;
  return isFull ? ValidationCode::INSUFFICIENT_INVENTORY_SPACE : ValidationCode::SUCCESS;
}

InventoryEntityList GameMailCollect::reward(PlayerState& player) {
  const Mail* mail = findMail(player);
  if (!mail) return {};
  const Attachment& attachment = mail->getAttachment(attachmentId);
  const auto* entry = findDefinition<EntityStatic>(attachment.dbId);
  if (!entry) return {};
  const std::int32_t count = isPlaceable(entry) ? 1 : itemsToTake(player, *entry, attachment);
  return {std::make_shared<InventoryEntity>(attachment.dbId, count)};
}

void GameMailCollect::internalProcess(PlayerState& player, MetricsData& metrics) {
  Mail* mail = findMail(player);
  if (!mail) return;
  const Attachment attachment = mail->getAttachment(attachmentId);
  const auto& entry = requireDefinition<EntityStatic>(attachment.dbId);
  triggerEvent(player, arrivalEvents(entry, islandId));
  if (isPlaceable(&entry)) {
    const WorldEntityPtr entity = unpack(player, entry, attachment);
    mail->collectAttachment(attachmentId, 1);
    place(player, entity);
    metrics.add("entity", entity.get());
  } else {
    player.generateInstanceId();  // items use up one too
    const std::int32_t count = itemsToTake(player, entry, attachment);
    mail->collectAttachment(attachmentId, count);
    player.addItem(PlayerState::InventoryType::Default, entry.getDatabaseID(), count);
    metrics.add("item", &entry);
  }
}

// --- GameMailDelete, GameMailView

ValidationCode GameMailDelete::checkValidity(PlayerState& player) {
  const bool isLeft = player.mailbox && player.mailbox->containsMailWithID(mailId) &&
                      !(*player.mailbox)[mailId].allAttachmentsCollected();
  return isLeft ? ValidationCode::MAIL_NOT_EMPTY : ValidationCode::SUCCESS;
}

std::string viewedMailOf(const Mailbox& mailbox) {
  std::string ids;
  for (const auto& [id, mail] : mailbox.mail()) {
    if (mail.viewed) ids += id + ",";
  }
  return ids;
}

// --- what the server answers

void MailboxResponse::kindKeys(JsonKeys& json) {
  if (json.reading()) {
    mailbox = std::make_shared<Mailbox>(GameServerStateBase::DATA_FORMAT_VERSION,
                                        json.reading()->getJsonObject("data"));
  } else {
    json.writing()->add("data", mailbox->toJson());
  }
}

namespace {

// The server did not know yet what the player has read and taken out while it answered.
void keepTaken(Mailbox& mailbox, const Mailbox& before) {
  for (const auto& [id, mail] : before.mail()) {
    if (!mailbox.containsMailWithID(id)) continue;
    Mail& fresh = mailbox[id];
    fresh.viewed |= mail.viewed;
    for (const auto& [key, attachment] : mail.entities) {
      const std::int32_t taken =
          fresh.attachmentExist(key) ? attachment.numCollected - fresh.getAttachment(key).numCollected : 0;
      if (taken > 0) fresh.collectAttachment(key, taken);
    }
  }
}

}  // namespace

// A copy, because the answer itself becomes part of the snapshot afterwards.
void ResponseMailRefresh::internalProcess(PlayerState& player, MetricsData&) {
  const auto fresh = std::make_shared<Mailbox>(*mailbox);
  if (player.mailbox) keepTaken(*fresh, *player.mailbox);
  player.mailbox = fresh;
  if (GameServerStateBase::isForFrontEnd) GameServerStateBase::Instance().mailboxUpdated();
}

}  // namespace quav
