#include "media/monster_data_kind.h"

#include <fmt/format.h>

#include <set>

#include "engine/assets/asset_kinds.h"
#include "media/midi/midi_track_config.h"
#include "model/catalogue/entities/monster_data_island.h"

namespace quav {
namespace {

std::shared_ptr<MonsterDataIsland> read(const Value& data, const AssetSource& source) {
  auto monster = std::make_shared<MonsterDataIsland>();
  std::set<std::string_view> known;
  const auto asset = [&](const char* name, std::shared_ptr<AnimData2D>& field) {
    known.insert(name);
    if (const Value* value = data.table().find(name)) {
      FieldTraits<std::shared_ptr<AnimData2D>>::read(field, *value, source.content);
    }
  };
  const auto record = [&]<class T>(const char* name, std::shared_ptr<T>& field) {
    known.insert(name);
    const Value* value = data.table().find(name);
    if (value) FieldTraits<T>::read(*(field = std::make_shared<T>()), *value, source.content);
  };
  asset("DefaultAnimation", monster->DefaultAnimation);
  asset("SleepAnimation", monster->SleepAnimation);
  record("NoteConfig", monster->NoteConfig);
  record("AnimConfig", monster->AnimConfig);
  asset("SeasonalDefaultAnimation", monster->SeasonalDefaultAnimation);
  asset("SeasonalSleepAnimation", monster->SeasonalSleepAnimation);
  record("SeasonalAnimConfig", monster->SeasonalAnimConfig);
  for (const auto& [key, value] : data.table()) {
    if (!known.contains(key)) throw NotFoundError(fmt::format("a monster has no {}", key));
  }
  return monster;
}

}  // namespace

void registerMonsterDataKind(AssetKinds& kinds) {
  kinds.addJson<MonsterDataIsland>("monster", read, AssetKind::Thread::main);  // it names other assets
}

}  // namespace quav
