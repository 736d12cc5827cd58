#include "tools/developer/developer_pages.h"

#include <fmt/chrono.h>

#include "base/numbers.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "engine/engine.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/offer.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"
#include "tools/developer/cheats.h"

namespace quav {
namespace {

bool hasPart(std::string_view text, std::string_view part) {
  return toLower(text).find(toLower(part)) != std::string::npos;
}

std::string timeText(const char* what, ServerTime time) {
  if (!time.isValid()) return "";
  return fmt::format("  {}: {:%Y-%m-%d %H:%M}", what,
                     fmt::gmtime(static_cast<std::time_t>(time.getLong() / 1000)));
}

DeveloperRow giftRow(const EntityStatic& entry, std::int32_t count) {
  const std::string text = fmt::format("{} {}", count, VykLocalization::getString(entry.entityName));
  return {fmt::format("{}  ({})", text, entry.getDatabaseID()), [&entry, count, text] {
            give(entry, count);
            return text;
          }};
}

}  // namespace

std::vector<DeveloperRow> listOffers(std::string_view filter) {
  std::vector<DeveloperRow> rows;
  const GameServerState& game = GameServerState::Instance();
  if (!game.staticData || !game.activePlayer) return rows;
  for (const auto& [id, offer] : game.getStaticData()->offers) {
    if (!hasPart(offer->name(), filter)) continue;
    const EventTimer window = offer->PersonalValidTime();
    rows.push_back({fmt::format("{} {}{}{}  Status: {}", id, offer->name(), timeText("Start", window.start),
                                timeText("End", window.end),
                                window.isActiveAt(game.getTime()) ? "[00FF00]Active" : "[FF0000]Inactive"),
                    {}});
  }
  return rows;
}

std::vector<DeveloperRow> listRifts(std::string_view filter) {
  if (filter.empty()) Schedules::Instance()->printRiftSchedules();
  std::vector<DeveloperRow> rows;
  for (const auto& [id, rift] : Schedules::Instance()->all()) {
    const bool isOpen = rift->isActive();
    std::string monsters;
    for (const std::int32_t monster : rift->monsters) {
      const auto* entry = findDefinition<EntityStatic>(monster);
      monsters += fmt::format("  {} {}", monster, entry ? VykLocalization::getString(entry->entityName) : "");
    }
    const std::string text =
        fmt::format("{} {}{}{}  {}", id, rift->schedule_id, monsters,
                    timeText("Start", isOpen ? rift->CurrentStartTime() : rift->NextStartTime()),
                    isOpen ? "[00FF00]Open " + rift->timeToExpiry() : "[FF0000]Closed");
    if (hasPart(text, filter)) rows.push_back({text, {}});
  }
  return rows;
}

std::vector<DeveloperRow> listCheats(std::string_view filter) {
  std::vector<DeveloperRow> rows;
  const GameServerState& game = GameServerState::Instance();
  if (!game.staticData || !game.activePlayer) return rows;
  if (filter.empty()) {
    for (const auto& [item, count] : {std::pair(CoinsID(), 10'000), std::pair(DiamondsID(), 100)}) {
      const auto* money = findDefinition<EntityStatic>(item);
      if (money) rows.push_back(giftRow(*money, count));
    }
    rows.push_back({"The next level", [] {
                      giveLevel();
                      const PlayerState& player = *GameServerState::Instance().activePlayer;
                      return fmt::format("Level {}", player.info.level);
                    }});
    rows.push_back({"A day later", [] {
                      Engine::current().passTime(millisPerDay);
                      return std::string("A day has passed");
                    }});
  }
  // A number after a name is how many.
  std::int32_t count = 1;
  if (const std::size_t space = filter.rfind(' '); space != filter.npos && space > 0) {
    const auto number = readNumber<std::int32_t>(filter.substr(space + 1), NumberStyle::integer);
    if (number) count = *number;
    if (number || space + 1 == filter.size()) filter = filter.substr(0, space);
  }
  for (const auto& [id, entry] : game.getStaticData()->itemList()) {
    const std::string name = VykLocalization::getString(entry->entityName);
    if (!canBeGiven(*entry) || name.empty()) continue;
    if (!hasPart(name, filter) && !hasPart(entry->entityName, filter) && std::to_string(id) != filter)
      continue;
    rows.push_back(giftRow(*entry, count));
  }
  return rows;
}

}  // namespace quav
