#include "menus/social/leaderboard_menu_script.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/friends/leaderboards.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/pointer.h"
#include "engine/ui/sprite_widget.h"
#include "menus/social/player_names.h"
#include "menus/social/player_portrait.h"
#include "menus/social/visiting.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/last_viewed.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/choosing/long_list.h"
#include "ui/core/hud_port.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

const PlayerState& player() { return *GameServerState::Instance().activePlayer; }

// The server only counts now and then.
bool areBoardsOld() {
  constexpr std::int64_t longest = 3600;  // seconds
  const GameServerState& game = GameServerState::Instance();
  const LastViewed& viewed = *game.lastViewed;
  return !viewed.shippingLeaderboard || !viewed.lastLeaderboardRefresh.isValid() ||
         viewed.lastLeaderboardRefresh.elapsedSeconds(game.getTime()) > longest;
}

}  // namespace

// --- LeaderboardEntry

void LeaderboardEntry::describe(TypeBuilder<LeaderboardEntry>& type) {
  type.base<Component>();
  type.fields<&LeaderboardEntry::ownColor_>();
  type.needs<&LeaderboardEntry::body_, &LeaderboardEntry::playerPortrait_, &LeaderboardEntry::rankLabel_,
             &LeaderboardEntry::nameLabel_, &LeaderboardEntry::leaderboardPoints_>();
}

void LeaderboardEntry::Init(const PlayerInfo& shown, std::int32_t rank, std::int64_t score, bool isApart) {
  player_ = std::make_shared<PlayerInfo>(shown);
  score_ = std::max<std::int64_t>(score, 0);
  playerPortrait_->ShowPlayer(shown.displayImage);
  rankLabel_->setText(rank < 0 ? "--" : std::to_string(rank + 1));
  nameLabel_->setText(playerName(shown.displayName, "LABEL_NEW_PLAYER"));
  leaderboardPoints_->setText(isApart ? groupedNumber(score_) : std::to_string(score_));
  const bool isOwn = shown.userId == player().info.userId;
  body_->setColor(isOwn ? ownColor_ : Color());
}

void LeaderboardEntry::OnClicked(const PointerEvent&) {
  if (!player_ || player_->userId == player().info.userId) return;
  object().getInParents<LeaderboardMenuScript>()->OpenEntry(object(), *player_, score_);
}

// --- LeaderboardMenuScript

// One of the two lists: its players, by what they are ranked, and the player's own tickets.
struct LeaderboardMenuScript::Column {
  const std::shared_ptr<LeaderboardData>& board;
  std::int64_t PlayerInfo::* score;
  const EntityStatic* ticket;
  LongList& grid;
  LeaderboardEntry& own;
  SpriteWidget& icon;
};

void LeaderboardMenuScript::describe(TypeBuilder<LeaderboardMenuScript>& type) {
  using Menu = LeaderboardMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::monthlyButton_, &Menu::allTimeButton_, &Menu::topShipperGrid_, &Menu::mostHelpfulGrid_,
             &Menu::shipperPlayerRank_, &Menu::assistPlayerRank_, &Menu::shippingTicket_,
             &Menu::assistTicket_, &Menu::loadingSpinner_, &Menu::selected_, &Menu::selectedPortrait_,
             &Menu::selectedNameLabel_, &Menu::selectedScoreLabel_>();
  type.operation("ViewMonthly", &Menu::ViewMonthly);
  type.operation("ViewAllTime", &Menu::ViewAllTime);
  type.operation("HideEntry", &Menu::HideEntry);
  type.operation("VisitIsland", &Menu::VisitIsland);
}

void LeaderboardMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  HudPort::current().Disable();
  HideEntry();
  ViewMonthly();
}

void LeaderboardMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().ShowDefault();
  HudPort::current().Enable();
}

void LeaderboardMenuScript::view(ListType listType) {
  if (!populate_.running()) populate_ = startRoutine(populate(listType));
}

Routine<> LeaderboardMenuScript::populate(ListType listType) {
  const bool isMonthly = listType == ListType::monthly;
  monthlyButton_->setUsable(!isMonthly);
  allTimeButton_->setUsable(isMonthly);
  LastViewed& viewed = *GameServerState::Instance().lastViewed;
  if (areBoardsOld()) {
    const auto old = std::exchange(viewed.shippingLeaderboard, nullptr);
    const double latest = engine().time() + 15;
    loadingSpinner_->setActive(true);
    if (act<GameLeaderboardView>({}))
      co_await until([&] { return viewed.shippingLeaderboard || engine().time() > latest; });
    if (!viewed.shippingLeaderboard) viewed.shippingLeaderboard = old;  // nobody has answered
    loadingSpinner_->setActive(false);
  }
  const PlayerStateStatic& roles = tuning();
  if (isMonthly) {
    fill({viewed.monthlyShippingLeaderboard, &PlayerInfo::monthlyShippingTickets,
          roles.airshipShippingTicketMonthly, *topShipperGrid_, *shipperPlayerRank_, *shippingTicket_});
    fill({viewed.monthlyAssistLeaderboard, &PlayerInfo::monthlyAssistTickets,
          roles.airshipAssistTicketMonthly, *mostHelpfulGrid_, *assistPlayerRank_, *assistTicket_});
  } else {
    fill({viewed.shippingLeaderboard, &PlayerInfo::airshipShippingTickets, roles.airshipShippingTicket,
          *topShipperGrid_, *shipperPlayerRank_, *shippingTicket_});
    fill({viewed.assistLeaderboard, &PlayerInfo::airshipAssistTickets, roles.airshipAssistTicket,
          *mostHelpfulGrid_, *assistPlayerRank_, *assistTicket_});
  }
}

// The server may not have counted the player yet, who has the tickets all the same.
void LeaderboardMenuScript::fill(const Column& column) {
  const LeaderboardData board = column.board ? *column.board : LeaderboardData();
  const std::int64_t held = column.ticket ? player().inventory.count(column.ticket->databaseId) : 0;
  if (column.ticket) showPicture(column.icon, *column.ticket);
  column.own.Init(player().info, board.playerRank, board.playerScore > 0 ? board.playerScore : held, true);
  column.grid.show(static_cast<int>(board.entries.size()),
                   [entries = board.entries, score = column.score](SceneObject& row, int index) {
                     const auto& shown = entries[static_cast<std::size_t>(index)].player;
                     const PlayerInfo info = shown ? *shown : PlayerInfo();
                     row.require<LeaderboardEntry>().Init(info, index, info.*score);
                   });
  column.grid.flyIn({0, -720, 0}, 0.1);
}

// --- one of them

void LeaderboardMenuScript::OpenEntry(const SceneObject& row, const PlayerInfo& player, std::int64_t score) {
  engine().pointer().endClick();  // it comes up under the finger
  selectedId_ = player.userId;
  selectedName_ = playerName(player.displayName, "LABEL_NEW_PLAYER");
  selected_->setActive(true);
  selected_->transform().setWorldPosition(row.transform().worldPosition());
  selected_->require<TweenScale>().playFromStart();
  selectedPortrait_->ShowPlayer(player.displayImage);
  selectedNameLabel_->setText(selectedName_);
  selectedScoreLabel_->setText(std::to_string(score));
}

void LeaderboardMenuScript::HideEntry() {
  engine().pointer().endClick();  // there is a row again
  selected_->setActive(false);
}

void LeaderboardMenuScript::VisitIsland() {
  HideEntry();
  visitPlayer(selectedId_, coreIslandId(), selectedName_);
}

}  // namespace quav
