#include "client/local/local_data.h"

#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/saves/save_files.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"
#include "model/ports/login_port.h"
#include "model/ports/notification_port.h"
#include "model/rules/schedules/schedules.h"

namespace quav {
namespace {

// A record in a file of its own, where it stands under its name.
template <class T>
LocalRecord under(const char* file, const char* name, T& record) {
  return {file, LocalGroup::local,
          [=, &record] { return JsonObjectBuilder().add(name, recordBuilder(record)).build(); },
          [=, &record](int dataFormat, const JsonObject& json) {
            readRecord(record, dataFormat, json.getJsonObject(name));
          }};
}

}  // namespace

LocalData::LocalData(GameServerState& game) : sessions(game.internalNowServerTime()), game_(game) {
  keepFiles();
  const auto saveOn = [&](Event<>& change, LocalGroup group) {
    change.subscribe(this, [&game, group] { game.saves->setDirty(group); });
  };
  for (Event<>* change : {&playerOptions.Changed, &bulletinNews.Changed, &socialLinks.Changed}) {
    saveOn(*change, LocalGroup::local);
  }
  playerOptions.Changed.subscribe(this, [] { Log::info("Options: Saved."); });
  saveOn(sessions.Changed, LocalGroup::session);
  saveOn(localAdData.Changed, LocalGroup::ads);
  saveOn(permissions.Changed, LocalGroup::permissions);
}

void LocalData::keepFiles() {
  SaveFiles& saves = *game_.saves;
  saves.keep(under("options.sav", "options", playerOptions));
  saves.keep(under("bulletinNews.sav", "bulletinNews", bulletinNews));
  saves.keep(under("socialLinks.sav", "socialLinks", socialLinks));
  saves.keep({"chromaticsSeen.sav", LocalGroup::local, [this] { return chromaticsSeenToJson(); },
              [this](int, const JsonObject& json) { readChromaticsSeen(json); }});
  saves.keep({"sessionData.sav", LocalGroup::session,
              [this] { return sessions.toJson(game_.internalNowServerTime()); },
              [this](int, const JsonObject& json) { sessions.fromJson(json); }});
  saves.keep({"localAdData.sav", LocalGroup::ads, [this] { return recordBuilder(localAdData).build(); },
              [this](int dataFormat, const JsonObject& json) { readRecord(localAdData, dataFormat, json); }});
  saves.keep({"permission.sav", LocalGroup::permissions,
              [this] { return permissions.exist() ? permissions.toJson() : JsonObject(); },
              [this](int, const JsonObject& json) { permissions.loadDataFromFile(json); }});
  saves.keep({"schedules.sav", LocalGroup::schedules,
              [] {
                const auto schedules = Schedules::Instance();
                return schedules ? schedules->toJson() : JsonObject();
              },
              [this](int dataFormat, const JsonObject& json) {
                const auto schedules = Schedules::Instance();
                if (schedules) schedules->LoadSchedulesFromFile(json, dataFormat != game_.getClientVersion());
              }});
}

void LocalData::update() {
  const LoginInformation login = LoginPort::current().login();
  loginInfo.update(
      login.isComplete() ? login.userGameId : "", game_.activePlayer ? &game_.activePlayer->info : nullptr,
      [this](const std::string& userGameId) { return game_.saves->loadAccountInfo(userGameId); });
  if (!game_.ready()) return;
  sessions.tick(*game_.activePlayer, game_.internalNowServerTime());
  NotificationPort::current().update();
}

// --- chromatic monsters

bool LocalData::IsChromaticsSeen(std::int32_t islandId, std::int32_t monsterId) const {
  const auto island = chromaticsSeen.find(islandId);
  return island != chromaticsSeen.end() && island->second.contains(monsterId);
}

void LocalData::UpdateChromaticsSeen(std::int32_t islandId, std::int32_t monsterId) {
  if (chromaticsSeen[islandId].insert(monsterId).second) game_.saves->setDirtyLocal();
}

std::string LocalData::OwnedOfTotalMonsterString(std::int32_t islandId) {
  std::set<const EntityStatic*> collected;
  if (game_.activePlayer->hasIsland(islandId)) {
    for (const MonsterStatic* kind : game_.uiPlayer->getCollectedMonsters(islandId)) collected.insert(kind);
  }

  int total = 0, owned = 0;
  std::set<std::int32_t> ownedOriginals, knownOriginals;
  for (const auto& [id, entry] : game_.getStaticData()->itemList()) {
    const auto* monster = dynamic_cast<const MonsterStatic*>(entry.get());
    if (!monster || !monster->isValidIsland(islandId)) continue;
    const bool isCollected = collected.contains(monster);
    if (monster->chromaticColor == ChromaticColor::Original) {
      ++total;
      owned += isCollected;
      continue;
    }
    const std::int32_t original = monster->originalMonsterRef.Id();
    if (isCollected) {
      ownedOriginals.insert(original);
      UpdateChromaticsSeen(islandId, original);
    }
    if (IsChromaticsSeen(islandId, original)) knownOriginals.insert(original);
  }
  return fmt::format("{}/{}", owned + ownedOriginals.size(), total + knownOriginals.size());
}

JsonObject LocalData::chromaticsSeenToJson() const {
  JsonObjectBuilder islands;
  for (const auto& [islandId, monsters] : chromaticsSeen) {
    islands.add(std::to_string(islandId), asJson(std::vector(monsters.begin(), monsters.end())));
  }
  return islands.build();
}

void LocalData::readChromaticsSeen(const JsonObject& json) {
  chromaticsSeen.clear();
  for (const std::string& name : json.keySet()) {
    const auto islandId = readNumber<std::int32_t>(name);
    if (!islandId) continue;
    for (const std::int32_t monster : fromJson<std::vector<std::int32_t>>(json.get(name))) {
      chromaticsSeen[*islandId].insert(monster);
    }
  }
}

}  // namespace quav
