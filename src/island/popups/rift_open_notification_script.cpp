#include "island/popups/rift_open_notification_script.h"

#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/ui_entity_entry.h"

namespace quav {

UIEntityEntry& addKindEntry(const Template& entry, Layout& list, const MonsterStatic& kind) {
  auto& added = entry.copy(list.scene(), &list.object()).require<UIEntityEntry>();
  added.object().setName(kind.entityName);
  added.Init(&kind, {.showSprite = true, .showName = true, .showTime = true});
  added.SetSprite(kind.AdultIconRef);
  added.SetName(nameOf(kind));
  return added;
}

void RiftOpenNotificationScript::describe(TypeBuilder<RiftOpenNotificationScript>& type) {
  using Notice = RiftOpenNotificationScript;
  type.base<MenuScript>();
  type.fields<&Notice::entryTemplate_>();
  type.needs<&Notice::monsterGrid_, &Notice::noMonsterComingSoonRoot_,
             &Notice::monsterComingSoonLabelRoot_>();
}

void RiftOpenNotificationScript::open(std::int32_t islandId) {
  constexpr std::string_view name = "menu_popup_rift_open_soon";
  const auto manager = UIManager::Instance();
  manager->PopSpecificMenu(manager->FindActiveMenuByName(name));
  auto* notice = manager->PushMenu<RiftOpenNotificationScript>(name, manager->frontPopupRoot.get());
  if (notice) notice->show(islandId);
}

void RiftOpenNotificationScript::show(std::int32_t islandId) {
  Init();
  const auto schedules = Schedules::Instance();
  if (const auto* soon = schedules ? schedules->GetOpenSoonSchedules(islandId) : nullptr)
    cachedSchedules_ = *soon;
  for (const auto& [id, schedule] : cachedSchedules_) {
    if (const auto* kind = findDefinition<MonsterStatic>(id))
      entities_.emplace_back(addKindEntry(*entryTemplate_, *monsterGrid_, *kind));
  }
  monsterGrid_->reposition();
  noMonsterComingSoonRoot_->setActive(entities_.empty());
  monsterComingSoonLabelRoot_->setActive(!entities_.empty());
  startRoutine(countDown());
}

Routine<> RiftOpenNotificationScript::countDown() {
  for (;;) {
    for (const Ref<UIEntityEntry>& entry : entities_) {
      const auto& schedule = *cachedSchedules_.find(entry->entityStatic->getDatabaseID());
      const std::int64_t left = schedule->isActive() ? 0 : schedule->TimeUntilOpen();
      entry->SetTime(left < 1 ? Localize_Get("LABEL_AVAILABLE_MONSTER") : Utils::FormatTimePXNFormat(left));
    }
    co_await seconds(0.5);
  }
}

}  // namespace quav
