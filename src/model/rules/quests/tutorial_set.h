#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "model/catalogue/entities/entity_static.h"

namespace quav {

// One step of a tutorial, as content has it.
struct TutorialStatic {
  static void describe(TypeBuilder<TutorialStatic>& type);

  std::string name{};                         // for metrics
  std::string step{};                         // the class that teaches it
  std::int32_t quest = 0;                     // that is collected when it is done; 0 for none
  std::vector<EntityStaticDbRef> entities{};  // what it is about
  bool isLow = false;                         // the banner stands below, where a large menu leaves room
  std::string banner{}, popup{};              // keys of its texts

  bool isOpen() const;  // its quest still waits for the player
};

// A tutorial: steps that follow one another. What the player has learnt is kept nowhere but in their quests.
class TutorialSet : public Asset {
 public:
  static void describe(TypeBuilder<TutorialSet>& type);

  std::vector<TutorialStatic> steps;
  std::int32_t endQuest = 0;  // once it is collected, everything is known; 0 when the last step tells

  bool IsComplete() const;
  std::int32_t FindNextTutorialQuest() const;  // 0 when nothing is left

  static constexpr std::size_t none = static_cast<std::size_t>(-1);
  // Where to go on from that step: steps without a quest belong to the next one that has one, and are shown
  // again with it.
  std::size_t nextStep(std::size_t from) const;
};

}  // namespace quav
