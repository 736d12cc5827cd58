#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "engine/scene/routine.h"
#include "engine/ui/pointer_listener.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class LongList;
class PlayerInfo;
class PlayerPortrait;
class SpriteWidget;

// A player on a leaderboard.
class LeaderboardEntry final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<LeaderboardEntry>& type);

  // Ranks count from 0; -1 for somebody who has none.
  void Init(const PlayerInfo& player, std::int32_t rank, std::int64_t score,
            bool isApart = false);  // from the list, where large numbers are grouped
  void OnClicked(const PointerEvent&) override;

 private:
  std::shared_ptr<const PlayerInfo> player_;
  std::int64_t score_ = 0;

  Ref<SpriteWidget> body_;
  Ref<PlayerPortrait> playerPortrait_;
  Ref<Label> rankLabel_, nameLabel_, leaderboardPoints_;
  Color ownColor_;  // of the player's own row
};

// Who packs the most crates for the airship, and who helps others most with theirs: this month, or ever.
class LeaderboardMenuScript final : public MenuScript {
 public:
  enum class ListType { monthly, allTime };

  static void describe(TypeBuilder<LeaderboardMenuScript>& type);
  void Init() override;
  void ViewMonthly() { view(ListType::monthly); }
  void ViewAllTime() { view(ListType::allTime); }

  // Shows somebody over their row, whose island can then be visited.
  void OpenEntry(const SceneObject& row, const PlayerInfo& player, std::int64_t score);
  void HideEntry();
  void VisitIsland();

 protected:
  void Pop() override;

 private:
  struct Column;
  void view(ListType listType);
  Routine<> populate(ListType listType);
  void fill(const Column& column);

  RoutineHandle populate_;
  std::string selectedId_, selectedName_;

  Ref<Button> monthlyButton_, allTimeButton_;
  Ref<LongList> topShipperGrid_, mostHelpfulGrid_;
  Ref<LeaderboardEntry> shipperPlayerRank_, assistPlayerRank_;
  Ref<SpriteWidget> shippingTicket_, assistTicket_;
  Ref<SceneObject> loadingSpinner_, selected_;
  Ref<PlayerPortrait> selectedPortrait_;
  Ref<Label> selectedNameLabel_, selectedScoreLabel_;
};

}  // namespace quav
