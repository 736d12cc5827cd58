#include "media/monster_data_kind.h"

#include "engine/assets/assets.h"
#include "engine/assets/bundle_writer.h"
#include "engine/engine.h"
#include "media/midi/midi_track_config.h"
#include "model/catalogue/entities/monster_data_island.h"

namespace quav {
namespace {

TEST(MonsterDataKind, ReadsAVoiceAndLeavesOutWhatIsMissing) {
  constexpr std::string_view source =
      R"({ "NoteConfig": { "TrackName": "Bombu", "notes": [{ "note": 41 }] } })";
  Engine engine;
  registerMonsterDataKind(engine.assets().kinds());
  BundleWriter bundle("monsters");
  const auto bytes = std::as_bytes(std::span(source));
  bundle.add("monsters/bombu", "monster", {bytes.begin(), bytes.end()});
  constexpr std::string_view misspelt = R"({ "NoteConfg": {} })";
  const auto others = std::as_bytes(std::span(misspelt));
  bundle.add("monsters/bimbu", "monster", {others.begin(), others.end()});
  engine.assets().mount(std::make_shared<Bundle>(bundle.write(), engine.assets().kinds(), engine.assets()));

  const auto monster = engine.assets().find<MonsterDataIsland>("monsters/bombu");
  ASSERT_TRUE(monster);
  EXPECT_EQ(monster->NoteConfig->TrackName, "Bombu");
  EXPECT_EQ(monster->NoteConfig->notes.at(0).note, 41);
  EXPECT_FALSE(monster->AnimConfig);
  EXPECT_FALSE(monster->HasSeasonalCostume());
  EXPECT_FALSE(engine.assets().find<MonsterDataIsland>("monsters/bimbu"));
}

}  // namespace
}  // namespace quav
