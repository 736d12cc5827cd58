#pragma once

#include <map>

#include "island/structures/ui_structure.h"

namespace quav {

class MonsterDataIsland;
class MonsterStatic;
struct GameCraftQueueSell;

// The view of the hatchery, in which each egg lies from the start and hatches in its own time. Its menu lists
// them; who is ready is shown, and then placed or sold.
class UIHatchery final : public UIStructure {
 public:
  static void describe(TypeBuilder<UIHatchery>& type);

  void CollectAtIndex(std::int32_t index);         // shows who hatches
  void HatchCompletedMonster(std::int32_t index);  // puts them into the player's hand
  void SellCompletedMonster(const std::shared_ptr<GameCraftQueueSell>& sale);

  void Tick() override;

 protected:
  const EntityStatic* itemToShow(std::int32_t index) const override { return queued(index); }
  bool resultsGlow() const override { return false; }

 private:
  Routine<> hatch(const MonsterStatic& kind, std::int32_t index);
  void prepareLooks();

  // Who will hatch is loaded before anybody asks for it.
  std::map<const MonsterStatic*, std::shared_ptr<MonsterDataIsland>> looks_;
  std::shared_ptr<AudioClip> SoundTapEgg_;
};

}  // namespace quav
