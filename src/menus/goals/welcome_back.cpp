#include "menus/goals/welcome_back.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <array>

#include "base/containers.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/star_chart/star_chart.h"
#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/goals/quest_objectives.h"
#include "menus/goals/way_to_goal.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/coins.h"
#include "model/rules/entities.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/market/player_market.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "model/rules/work.h"
#include "ui/core/hud_port.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

// The names of the structures where something waits, each once.
std::string finishedWork(const PlayerState& player) {
  constexpr std::size_t most = 3;
  std::vector<std::string> names;
  for (const WorldEntityPtr& entity : player.getInstanceItems()) {
    const auto* structure = dynamic_cast<const Structure*>(entity.get());
    const bool isTheirs = structure && !structure->inLimbo() &&
                          !isBoat(*structure) &&  // which comes and goes by itself
                          structure->staticData->level <= player.info.level;
    if (!isTheirs || structure->craftingQueue.internalQueueCount() == 0 ||
        craftingProgress(*structure, GameServerState::Instance().getTime()).complete == 0)
      continue;
    const std::string name = nameOf(*structure->staticData);
    if (!contains(names, name)) names.push_back(name);
  }
  const bool hasMore = names.size() > most;
  names.resize(std::min(names.size(), most));
  return fmt::format("{}{}", fmt::join(names, ", "), hasMore ? " …" : "");
}

bool hasFreeThrow(const PlayerState& player) {
  const IslandStatic* stars = zodiacIsland();
  return stars && player.info.level >= stars->level && hasDailySpin();
}

void fillRow(SceneObject& row, bool isActive, const std::string& text) {
  row.setActive(isActive);
  row.getInChildren<Label>(Inactive::include)->setText(text);
}

}  // namespace

// --- WelcomeBackMenu

void WelcomeBackMenu::describe(TypeBuilder<WelcomeBackMenu>& type) {
  using Menu = WelcomeBackMenu;
  type.base<MenuScript>();
  type.needs<&Menu::greeting_, &Menu::rows_, &Menu::coins_, &Menu::finished_, &Menu::sold_, &Menu::mail_,
             &Menu::freeThrow_, &Menu::goal_>();
  type.operation("ShowWay", &Menu::showWay);
}

void WelcomeBackMenu::Init() {
  MenuScript::Init();
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const auto monsters = getPlayerMonsters(player, coreIslandId());
  if (!monsters.empty()) {
    // Each visit somebody else says something else.
    constexpr std::array greetings{"WELCOME_GREETING",       "WELCOME_GREETING_FIRST",
                                   "WELCOME_GREETING_PLACE", "WELCOME_GREETING_BEGIN",
                                   "WELCOME_GREETING_HUSH",  "WELCOME_GREETING_WAVES"};
    const auto hour = static_cast<std::size_t>(engine().clock().calendarMillis() / millisPerHour);
    const std::string& name = monsters[hour % monsters.size()]->name;
    greeting_->setText(VykLocalization::getString(greetings[hour % greetings.size()],
                                                  {{"{MONSTER_NAME}", VykLocalization::getString(name)}}));
  }
  const std::int64_t coins = coinsWaiting(player, GameServerState::Instance().getTime());
  fillRow(*coins_, coins > 0,
          VykLocalization::getString("WELCOME_COINS", {{"{COUNT}", groupedNumber(coins)}}));
  const std::string done = finishedWork(player);
  fillRow(*finished_, !done.empty(), VykLocalization::getString("WELCOME_FINISHED", {{"{PLACES}", done}}));
  fillRow(*sold_, player.market && player.market->hasSoldItems(), VykLocalization::getString("WELCOME_SOLD"));
  fillRow(*mail_, player.mailbox && player.mailbox->hasNews(), VykLocalization::getString("CHECK_MAILBOX"));
  fillRow(*freeThrow_, hasFreeThrow(player), VykLocalization::getString("WELCOME_FREE_THROW"));

  const auto goals = goalsInOrder(player.activeQuests);
  const auto next = std::ranges::find_if(goals, [this](const QuestPtr& quest) {
    if (quest->IsDone() || quest->isGenerated()) return false;
    return static_cast<bool>(way_ = wayTo(*quest));
  });
  goal_->setActive(next != goals.end());
  if (next != goals.end()) goal_->getInChildren<Label>(Inactive::include)->setText(titleOf(*(*next)->data));
  rows_->reposition();
}

void WelcomeBackMenu::showWay() {
  const auto way = std::move(way_);
  CloseMenu();
  if (way) way();
}

// --- WelcomeBack

void WelcomeBack::describe(TypeBuilder<WelcomeBack>& type) { type.base<Component>(); }

void WelcomeBack::OnFrame() {
  constexpr std::int64_t longAbsence = 4 * millisPerHour;
  constexpr const char* lastSeen = "last seen";
  constexpr std::int32_t firstLevel = 2;  // which the introduction brings
  if (engine().time() < nextLook_) return;
  nextLook_ = engine().time() + 1;

  Preferences& kept = engine().platform().preferences();
  const std::int64_t now = engine().clock().calendarMillis(),
                     before = kept.get(lastSeen, std::int64_t{0}).integer();
  wasAway_ |= before > 0 && now - before > longAbsence;
  if (std::abs(now - before) > millisPerMinute) kept.set(lastSeen, now);

  const GameServerState& game = GameServerState::Instance();
  const GameStateManager& world = GameStateManager::Instance();
  if (!wasAway_ || !game.activePlayer || game.isVisiting() || !world.grid ||
      !world.grid->SyncToGridComplete || world.isTransitingIslands || TutorialPort::current().isTeaching() ||
      HudPort::current().ViewModeEnabled() || world.grid->MovingEntity)
    return;
  // It does not wait behind the shop, which closes when something is taken out: that is in the player's hand.
  if (UIManager::Instance()->ActiveMenus() > (world.mailNotice ? 1 : 0)) return;
  wasAway_ = false;
  if (game.activePlayer->info.level < firstLevel) return;
  SceneObject* menu = UIManager::Instance()->QueueMenu("menu_welcome_back");
  if (!menu) return;
  menu->require<WelcomeBackMenu>().Init();
  UIManager::Instance()->PopSpecificMenu(world.mailNotice.get());  // the welcome tells of mail as well
}

}  // namespace quav
