#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class Layout;
class MonsterStatic;
class ScrollView;
class Template;

// The page of all who can live on an island.
class SatelliteMonsterList final : public Component {
 public:
  static void describe(TypeBuilder<SatelliteMonsterList>& type);
  void Init(std::int32_t islandId);

  // A family of colours is in it once.
  static std::vector<const MonsterStatic*> PlacableMonstersForIsland(std::int32_t islandId);
  // Fewer genes come first, then earlier ones; a coloured family follows its original.
  static std::int32_t GenerateSortValue(const MonsterStatic& monster);

 private:
  Routine<> Populate(std::int32_t islandId);

  Ref<Label> islandTitle_;
  Ref<Layout> monsterGrid_;
  Ref<ScrollView> scrollView_;
  std::shared_ptr<Template> monsterNameEntryTemplate_;
  RoutineHandle populateCo_;
};

}  // namespace quav
