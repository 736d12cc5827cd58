#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "model/rules/schedules/schedules.h"
#include "ui/core/menu_script.h"

namespace quav {

class Layout;
class MonsterStatic;
class UIEntityEntry;

// Adds a kind of monster to a list, with its picture, its name and a time.
UIEntityEntry& addKindEntry(const Template& entry, Layout& list, const MonsterStatic& kind);

// Says for which monsters the rift of an island will open next, and when.
class RiftOpenNotificationScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<RiftOpenNotificationScript>& type);
  static void open(std::int32_t islandId);  // in place of one that is open

 private:
  void show(std::int32_t islandId);
  Routine<> countDown();

  Schedules::RiftsByMonster cachedSchedules_;
  std::vector<Ref<UIEntityEntry>> entities_;

  std::shared_ptr<Template> entryTemplate_;
  Ref<Layout> monsterGrid_;
  Ref<SceneObject> noMonsterComingSoonRoot_, monsterComingSoonLabelRoot_;
};

}  // namespace quav
