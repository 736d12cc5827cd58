#include "menus/crafting/constructor_queue_script.h"

#include "client/game_server_state.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/structures/slots.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite_widget.h"
#include "island/structures/ui_structure.h"
#include "localization/vyk_localization.h"
#include "menus/crafting/craft_cancellation_confirmation_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/structure.h"
#include "model/rules/recipes.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

std::optional<QueueSlotScript::Work> workAt(const Structure& structure, std::int32_t index) {
  const RecipeStatic* recipe = queuedRecipe(structure, index);
  if (!recipe || recipe->rewards.empty()) return {};
  const CraftingQueue& queue = structure.craftingQueue;
  const std::int64_t required = queue.getTotalSecondsAtIndex(index);
  const std::int64_t elapsed =
      required + queue.secondsSinceDone(index, GameServerState::Instance().getTime());
  const InventoryEntity& product = *recipe->rewards.front();
  const std::int64_t count = isUpgrade(*recipe) ? 1 : product.count;
  return QueueSlotScript::Work{product.entity.Object(), count, elapsed, required};
}

std::int64_t slotPrice(std::int32_t structureId) {
  GameServerState& game = GameServerState::Instance();
  const auto purchase = game.command<GameStructureAddSlot>(structureId);
  game.applyBestOffer(*purchase);
  const InventoryEntityList price = purchase->cost(*game.activePlayer);
  return price.empty() ? 0 : price.front()->count;
}

}  // namespace

void ConstructorQueueScript::describe(TypeBuilder<ConstructorQueueScript>& type) {
  type.base<Component>();
  type.fields<&ConstructorQueueScript::mainTimer_, &ConstructorQueueScript::mainIcon_,
              &ConstructorQueueScript::mainLabel_, &ConstructorQueueScript::mainProgress_>();
  type.needs<&ConstructorQueueScript::slots_, &ConstructorQueueScript::hint_,
             &ConstructorQueueScript::speedUp_, &ConstructorQueueScript::slotTemplate_>();
  type.operation("PopEventHandler", &ConstructorQueueScript::PopEventHandler);
}

const Structure* ConstructorQueueScript::structure() const {
  return targetStructure_ ? dynamic_cast<const Structure*>(targetStructure_->InstanceItem().get()) : nullptr;
}

void ConstructorQueueScript::Init(UIStructure& structure) {
  targetStructure_ = structure;
  const auto& definition = dynamic_cast<const StructureStatic&>(*structure.staticData);
  for (int index = 0; index < definition.maxSlotCount; ++index) {
    auto& slot = slotTemplate_->copy(scene(), &slots_->object()).require<QueueSlotScript>();
    slot.object().setName("queue_slot_" + std::to_string(index));
    slot.SlotIndex = index;
    slot.slot->clicked.subscribe(this, [this, &slot] { tapped(slot); });
    slot.cancelButton->clicked.subscribe(this, [this, index] { startRoutine(cancel(index)); });
    slot.purchaseButton->clicked.subscribe(this, [this] { startRoutine(UnlockQueueSlot()); });
    queueSlots_.emplace_back(slot);
  }
  Refresh();
}

// --- what it shows

void ConstructorQueueScript::OnFrame() { Refresh(); }

void ConstructorQueueScript::Refresh() {
  const Structure* crafter = structure();
  if (!crafter) return;
  showPlaces(*crafter);
  const bool isSequence = !crafter->craftingQueue.usesSeparateTimers();
  UpdateDropBounds();
  const QueueSlotScript* atWork = nullptr;
  for (const Ref<QueueSlotScript>& slot : queueSlots_) {
    slot->show(workAt(*crafter, slot->SlotIndex), isSequence);
    if (!atWork && slot->work() && !slot->work()->isDone()) atWork = slot.get();
    slot->SetHighlight(!isHolding_                  ? QueueSlotScript::Highlight::none
                       : slot == nextOpenQueueSlot_ ? QueueSlotScript::Highlight::target
                                                    : QueueSlotScript::Highlight::others);
  }
  speedUp_->setActive(atWork != nullptr);
  hint_->setActive(nextOpenQueueSlot_ && !(mainTimer_ && atWork));
  if (mainTimer_) showMainTimer(atWork);
}

void ConstructorQueueScript::showPlaces(const Structure& structure) {
  const std::int32_t places = structure.craftingQueue.slotCount;
  if (std::exchange(shownPlaces_, places) == places) return;
  for (const Ref<QueueSlotScript>& slot : queueSlots_) {
    slot->object().setActive(slot->SlotIndex <= places);
    if (slot->SlotIndex < places) {
      slot->Unlock();
    } else {
      slot->Lock(slotPrice(structure.instanceId));
    }
  }
  slots_->reposition();
}

void ConstructorQueueScript::showMainTimer(const QueueSlotScript* atWork) {
  mainTimer_->setActive(atWork != nullptr);
  if (!atWork) return;
  const QueueSlotScript::Work& work = *atWork->work();
  mainProgress_->setValue(work.completion());
  if (std::exchange(mainItem_, work.product) == work.product || !work.product) return;
  showPicture(*mainIcon_, work.product->IconRef);
  mainLabel_->setText(nameOf(*work.product));
}

// --- what the player does with it

QueueSlotScript* ConstructorQueueScript::NextOpenQueueSlot() const {
  const Structure* crafter = structure();
  if (!crafter) return nullptr;
  const std::int32_t next = crafter->craftingQueue.internalQueueCount();
  const std::int32_t places =
      std::min<std::int32_t>(crafter->craftingQueue.slotCount, static_cast<std::int32_t>(queueSlots_.size()));
  return next < places ? queueSlots_[next].get() : nullptr;
}

QueueSlotScript* ConstructorQueueScript::LockedQueueSlot() const {
  const auto found = std::ranges::find_if(queueSlots_, [](const auto& slot) { return slot->isLocked(); });
  return found == queueSlots_.end() ? nullptr : found->get();
}

void ConstructorQueueScript::tapped(const QueueSlotScript& slot) {
  if (!structure() || !slot.work() || !slot.work()->hasBegun()) return;
  if (slot.work()->isDone()) {
    targetStructure_->CollectQueueIndex(slot.SlotIndex);
  } else if (structure()->craftingQueue.usesSeparateTimers()) {
    targetStructure_->ShowSpeedUpAtIndex(slot.SlotIndex);
  } else {
    targetStructure_->ConfirmSpeedUp();
  }
}

Routine<> ConstructorQueueScript::UnlockQueueSlot() {
  if (!structure()) co_return;
  const std::int32_t id = structure()->instanceId;
  const std::string text = VykLocalization::getString(
      "CONFIRMATION_UNLOCK_QUEUE_SLOT", {{"{DIAMOND_QUANTITY}", std::to_string(slotPrice(id))}});
  if (co_await confirm(text)) act<GameStructureAddSlot>({}, id);
}

Routine<> ConstructorQueueScript::cancel(std::int32_t index) {
  const QueueSlotScript& slot = *queueSlots_[index];
  const auto manager = UIManager::Instance();
  if (!structure() || !slot.work() || !slot.work()->product || slot.work()->hasBegun()) co_return;
  const Ref<CraftCancellationConfirmationScript> popup =
      manager->PushMenu<CraftCancellationConfirmationScript>("menu_craft_cancel_confirmation",
                                                             manager->frontPopupRoot.get());
  if (!popup) co_return;
  popup->Init(slot);
  if (!co_await answerOf(popup.get()) || !structure()) co_return;
  if (!act<GameCraftQueueCancel>({.showsError = false}, structure()->instanceId, index)) co_return;
  Refresh();
  for (std::size_t i = index; i + 1 < queueSlots_.size(); ++i) {
    if (queueSlots_[i]->work()) queueSlots_[i]->slideFrom(*queueSlots_[i + 1]);
  }
}

}  // namespace quav
