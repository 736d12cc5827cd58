#pragma once

#include <cstdint>

#include "engine/scene/routine.h"
#include "model/player/leaderboard_data.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class LongList;
class PlayerPortrait;

// One of the islands that are liked the most.
class TopIslandEntry final : public Component {
 public:
  static void describe(TypeBuilder<TopIslandEntry>& type);
  void SetDetails(const LeaderboardData::Entry& shown, int rank);

 private:
  void VisitIsland();

  LeaderboardData::Entry entry_;
  std::int32_t islandId_ = 0;
  Ref<Label> usernameLabel_, rankLabel_, islandLabel_;
  Ref<PlayerPortrait> playerPortrait_;
  Ref<Button> visitButton_;  // does nothing beside the player's own island
};

// This week's favourite islands, a page at a time.
class TopIslandsMenuScript final : public MenuScript {
 public:
  static constexpr int ENTRIES_PER_PAGE = 20;

  static void describe(TypeBuilder<TopIslandsMenuScript>& type);
  void Init() override;
  void NextPage() { turnTo(baseRank_ + ENTRIES_PER_PAGE); }
  void PreviousPage() { turnTo(baseRank_ - ENTRIES_PER_PAGE); }

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }

 private:
  Routine<> request();
  void show(const LeaderboardData& leaderboard);
  void turnTo(int baseRank);
  Routine<> Populate();  // the page, after a moment
  int ActiveRange() const;
  void RefreshPagingWidget();

  LeaderboardData leaderboardData_;
  int baseRank_ = 0;  // of the first on the page, from 0
  RoutineHandle page_;

  Ref<LongList> grid_;
  Ref<SceneObject> loadingSpinner_, pageForward_, pageBackwards_;
  Ref<Label> rankTitle_, weekLabel_;
};

}  // namespace quav
