#include "menus/social/top_islands_menu_script.h"

#include <algorithm>

#include "base/culture.h"
#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/friends/leaderboards.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "localization/vyk_localization.h"
#include "menus/social/player_names.h"
#include "menus/social/player_portrait.h"
#include "menus/social/visiting.h"
#include "model/catalogue/islands/island_static.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/actions/server_news.h"
#include "ui/choosing/long_list.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

// Its name ends with the moment when its week began.
std::string weekOf(const LeaderboardData& board) {
  const auto start =
      readNumber<std::int64_t>(board.name.substr(board.name.rfind('_') + 1), NumberStyle::integer);
  return start ? Localize_Get("LABEL_WEEK_OF") + " " + Culture::current().shortDate(*start) : "";
}

}  // namespace

// --- TopIslandEntry

void TopIslandEntry::describe(TypeBuilder<TopIslandEntry>& type) {
  type.base<Component>();
  type.needs<&TopIslandEntry::usernameLabel_, &TopIslandEntry::rankLabel_, &TopIslandEntry::islandLabel_,
             &TopIslandEntry::playerPortrait_, &TopIslandEntry::visitButton_>();
  type.operation("VisitIsland", &TopIslandEntry::VisitIsland);
}

void TopIslandEntry::SetDetails(const LeaderboardData::Entry& shown, int rank) {
  entry_ = shown;
  islandId_ = readNumber<std::int32_t>(entry_.meta, NumberStyle::integer).value_or(0);
  if (islandId_ == 0) islandId_ = coreIslandId();
  const PlayerInfo player = entry_.player ? *entry_.player : PlayerInfo();
  rankLabel_->setText(std::to_string(rank));
  usernameLabel_->setText(playerName(player.displayName, "LABEL_NEW_PLAYER"));
  const auto* island = findDefinition<IslandStatic>(islandId_);
  islandLabel_->setText(island ? Localize_Get(island->islandName) : "");
  playerPortrait_->ShowPlayer(player.displayImage);
  const bool isOwn = entry_.userId == GameServerState::Instance().activePlayer->info.userId;
  visitButton_->setUsable(!isOwn, Change::atOnce);
}

void TopIslandEntry::VisitIsland() {
  Log::info("Visiting selected island: {}", entry_.userId);
  visitPlayer(entry_.userId, islandId_, entry_.player ? entry_.player->displayName : "", false);
}

// --- TopIslandsMenuScript

void TopIslandsMenuScript::describe(TypeBuilder<TopIslandsMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&TopIslandsMenuScript::grid_, &TopIslandsMenuScript::loadingSpinner_,
             &TopIslandsMenuScript::pageForward_, &TopIslandsMenuScript::pageBackwards_,
             &TopIslandsMenuScript::rankTitle_, &TopIslandsMenuScript::weekLabel_>();
  type.operation("NextPage", &TopIslandsMenuScript::NextPage);
  type.operation("PreviousPage", &TopIslandsMenuScript::PreviousPage);
}

void TopIslandsMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  HudPort::current().Disable();
  RefreshPagingWidget();
  GameServerState::Instance().IslandLeaderboardResponseReceived.subscribe(this, &TopIslandsMenuScript::show);
  startRoutine(request());
}

Routine<> TopIslandsMenuScript::request() {
  if (!act<GameIslandLeaderboardView>({.showsError = false}, coreIslandId())) co_return;
  loadingSpinner_->setActive(true);  // until the page stands there
  if (!co_await heard(GameServerState::Instance().IslandLeaderboardResponseReceived))
    loadingSpinner_->setActive(false);
}

void TopIslandsMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
}

void TopIslandsMenuScript::show(const LeaderboardData& leaderboard) {
  leaderboardData_ = leaderboard;
  weekLabel_->setText(weekOf(leaderboard));
  turnTo(baseRank_);
}

void TopIslandsMenuScript::turnTo(int baseRank) {
  baseRank_ = std::max(baseRank, 0);
  page_.stop();
  page_ = startRoutine(Populate());
}

Routine<> TopIslandsMenuScript::Populate() {
  loadingSpinner_->setActive(true);
  grid_->show(0, {});
  RefreshPagingWidget();
  co_await seconds(0.33);
  grid_->show(ActiveRange(), [this](SceneObject& row, int index) {
    const int rank = baseRank_ + index;
    row.require<TopIslandEntry>().SetDetails(leaderboardData_.entries[static_cast<std::size_t>(rank)],
                                             rank + 1);
  });
  loadingSpinner_->setActive(false);
}

int TopIslandsMenuScript::ActiveRange() const {
  return std::clamp(static_cast<int>(leaderboardData_.entries.size()) - baseRank_, 0, ENTRIES_PER_PAGE);
}

void TopIslandsMenuScript::RefreshPagingWidget() {
  const int shown = ActiveRange();
  pageBackwards_->setActive(baseRank_ > 0);
  pageForward_->setActive(baseRank_ + ENTRIES_PER_PAGE < std::ssize(leaderboardData_.entries));
  rankTitle_->setText(
      shown > 0 ? VykLocalization::getString("LABEL_RANKS", {{"{FIRST}", std::to_string(baseRank_ + 1)},
                                                             {"{LAST}", std::to_string(baseRank_ + shown)}})
                : "");
}

}  // namespace quav
