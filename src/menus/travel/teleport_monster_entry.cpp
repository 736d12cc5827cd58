#include "menus/travel/teleport_monster_entry.h"

#include "client/game_server_state.h"
#include "commands/exploring/teleporting.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/singletons/resource_cleanup.h"
#include "foundation/util/utils.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {
namespace {

void showFirst(const InventoryEntityList& items, SpriteWidget& icon, Label& amount, std::string_view sign) {
  const EntityStatic* item =
      items.empty() ? nullptr : static_cast<const EntityStatic*>(items.front()->entity);
  icon.object().setActive(item);
  amount.object().setActive(item);
  if (!item) return;
  showPicture(icon, item->IconRef);
  amount.setText(std::string(sign) + std::to_string(items.front()->count));
  ApplyProperties(item->fontProperties, amount);
}

}  // namespace

void TeleportMonsterEntry::describe(TypeBuilder<TeleportMonsterEntry>& type) {
  using Entry = TeleportMonsterEntry;
  type.base<MonsterCard>();
  type.needs<&Entry::dropSprite, &Entry::teleportTime_, &Entry::teleportCost_, &Entry::rewardLabel_,
             &Entry::currencySprite_, &Entry::rewardSprite_, &Entry::busyLabel_, &Entry::details_>();
}

void TeleportMonsterEntry::OnDestroyed() { ResourceCleanup::afterPictures(); }

void TeleportMonsterEntry::Init(std::shared_ptr<Monster> shown, std::shared_ptr<GameTeleportPrep2> offered,
                                bool available, bool isBusy) {
  monster = std::move(shown);
  trip = std::move(offered);
  isAvailable = available;
  Show(*monster);
  object().setName(monster->getMonsterStatic()->entityName + "-" + monster->name);
  PlayerState& player = *GameServerState::Instance().activePlayer;
  teleportTime_->setText(Utils::FormatTimePXNFormat(trip->teleportTime(player)));
  showFirst(trip->costTeleportPrep(player), *currencySprite_, *teleportCost_, "");
  showFirst(trip->reward(player), *rewardSprite_, *rewardLabel_, "+");
  busyLabel_->setActive(isBusy);
  details_->setActive(!isBusy);
  // It can be dragged all the same, and then says why it does not go.
  if (!isAvailable) setDimmed(object(), true);
  dropSprite->ElementDropped.subscribe(this, [this](auto&) { EntryDropped(*this); });
}

}  // namespace quav
