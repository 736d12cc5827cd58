#include <filesystem>

#include "app/game_fixture.h"
#include "app/game_types.h"
#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/sprite.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/word_filter.h"
#include "media/anim2d/anim_data_2d.h"
#include "media/midi/midi_file.h"
#include "media/midi/midi_manager.h"
#include "media/midi/midi_track_config.h"
#include "model/catalogue/entities/monster_data_container.h"
#include "model/catalogue/entities/monster_data_island.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

EngineOptions withContent() {
  EngineOptions options;
  options.content = QUAV_CONTENT;
  return options;
}

TEST(Content, EveryTemplateNamesOnlyWhatThereIs) {
  Engine engine(withContent());
  registerGameTypes(engine.assets());
  int templates = 0;
  for (const auto& file : std::filesystem::directory_iterator(QUAV_CONTENT)) {
    const auto bundle = engine.assets().bundle(file.path().stem().string());
    if (!bundle) continue;
    for (const std::string& path : bundle->paths()) {
      if (!bundle->contains(path, typeOf<Template>())) continue;
      const auto found = engine.assets().find<Template>(path);
      ASSERT_NE(found, nullptr) << path;
      EXPECT_EQ(found->check(engine.scene()), std::vector<std::string>()) << path;
      ++templates;
    }
  }
  EXPECT_GT(templates, 5);
}

TEST(Content, EveryAnimationIsSound) {
  Engine engine(withContent());
  registerGameTypes(engine.assets());
  struct : Tracked {
    std::string lines;
  } log;
  Log::onLog().subscribe(&log, [&](const LogRecord& record) {
    if (record.kind != LogKind::log) log.lines += record.text + "\n";
  });
  for (const auto& file : std::filesystem::directory_iterator(QUAV_CONTENT)) {
    const auto bundle = engine.assets().bundle(file.path().stem().string());
    if (!bundle) continue;
    for (const std::string& path : bundle->paths()) {
      if (bundle->contains(path, typeOf<AnimData2D>())) engine.assets().find<AnimData2D>(path);
    }
  }
  EXPECT_EQ(log.lines, "");
}

// Others read what players write. Innocent names that contain something, or are short, are none of ours.
TEST_F(MenuFixture, OnlyBadWordsAreRefused) {
  const auto filter = WordFilter::Instance();
  for (const char* bad : {"shit", "You Bitch!", "xXfuckerXx", "FUUUCK", "cunt99", "Scheiße", "SCHEISSE",
                          "du_arsch", "Arschlöcher"}) {
    EXPECT_TRUE(filter->IsBadString(bad)) << bad;
  }
  for (const char* fine :
       {"", "Scunthorpe", "Shitake", "Cockatoo", "Dick", "Snigger", "Essex", "Grasshopper", "Pussy Willow",
        "Pussycat", "Marsch", "Fickle", "Schwanz", "Hurenkind", "Scheitel", "Therapist", "Raps", "Barsch"}) {
    EXPECT_FALSE(filter->IsBadString(fine)) << fine;
  }
  for (const auto& monster : game().getStaticData()->monsterContainers) {
    for (const std::string& name : monster->MonsterInfo->defaultNames) {
      EXPECT_FALSE(filter->IsBadString(name)) << name;
    }
  }
}

TEST_F(MenuFixture, EveryMonsterMovesAndSingsWhereverItLives) {
  game().gatherStaticData(999'999);  // also those to come
  const GameStaticState& catalogue = *game().getStaticData();
  const auto manager = MidiManager::Instance();
  for (const auto& monster : catalogue.monsterContainers) {
    for (const auto& [island, data] : monster->IslandData) {
      const std::string where =
          monster->MonsterInfo->entityName + " on island " + std::to_string(island.Id());
      const auto looks = engine.assets().find<MonsterDataIsland>(data.IslandMonsterData.guid);
      ASSERT_TRUE(looks) << where;
      EXPECT_TRUE(looks->DefaultAnimation && looks->SleepAnimation) << where << " has no animation";
      ASSERT_TRUE(looks->NoteConfig && looks->AnimConfig) << where << " has no voice, or no gestures";
      if (monster->MonsterInfo->costumeUnlockRequirement.Id() != 0) {
        EXPECT_TRUE(looks->SeasonalDefaultAnimation && looks->SeasonalSleepAnimation &&
                    looks->SeasonalAnimConfig)
            << where << " is not seen in its costume";
      }
      const auto song =
          engine.assets().find<BytesAsset>(catalogue.islandContainer(island.Id())->MidiDataFile.guid);
      ASSERT_TRUE(song) << where << " has no song";
      manager->Load(*song, 0, false);
      for (const std::string& track : {looks->NoteConfig->TrackName, looks->AnimConfig->TrackName})
        EXPECT_GE(manager->Midi()->findTrack(track), 0) << where << " finds no track " << track;
      manager->Unload();
    }
  }
}

// AllData names the pictures that stay in memory.
TEST_F(IslandFixture, APictureThatStaysIsShownAtOnceTheNextTime) {
  auto& first = engine.scene().create("first").add<SpriteWidget>();
  auto& second = engine.scene().create("second").add<SpriteWidget>();
  const SpriteRef coin("ui/icon_coin");
  showPicture(first, coin);
  EXPECT_TRUE(first.sprite()) << "a plain rectangle is seen until the picture has come";
  run(1);
  ASSERT_TRUE(first.sprite()->texture);
  showPicture(second, coin);
  EXPECT_EQ(second.sprite(), first.sprite());
  // Whatever else is shown there next, the coin is gone at once.
  showPicture(second, SpriteRef("ui/icon_star"));
  EXPECT_FALSE(second.sprite()->texture);
  run(1);
  EXPECT_EQ(second.sprite()->path(), "ui/icon_star");
  showPicture(second, SpriteRef());
  EXPECT_EQ(second.sprite(), nullptr);
}

TEST(Content, AnOpenSceneIsKnownByItsPathAndAge) {
  Engine engine(withContent());
  registerGameTypes(engine.assets());
  engine.frame(5);
  EXPECT_TRUE(engine.assets().loaded<Template>().empty());
  engine.scene().open(*engine.assets().find<Template>("Empty/scene"));
  engine.frame(2);
  EXPECT_EQ(engine.scene().name(), "Empty/scene");
  EXPECT_EQ(engine.scene().age(), 2);
  EXPECT_EQ(engine.assets().loaded<Template>().size(), 1u);
}

struct Heard {
  Picture picture;
  std::vector<float> sound;
};

// A player clicks a button and the drum of the gallery.
Heard playGallery() {
  EngineOptions options = withContent();
  options.display = EngineOptions::Display::offscreen;
  options.sound = EngineOptions::Sound::mixed;
  options.size = {640, 360};
  Engine engine(options);
  registerGameTypes(engine.assets());
  Heard run;
  engine.audio().record([&](std::span<const float> samples) {
    run.sound.insert(run.sound.end(), samples.begin(), samples.end());
  });
  engine.input().play(InputScript::parse("at 0.1 click 52 282\nat 0.2 click 362 145", "player"));
  engine.assets().find<Template>("gallery/scene")->copy(engine.scene());
  for (int i = 0; i < 15; ++i) engine.frame(1.0 / 30);
  run.picture = engine.graphics().screenshot();
  return run;
}

TEST(Content, TheSameSceneAndInputGiveTheSamePictureAndSound) {
  const Heard first = playGallery(), second = playGallery();
  EXPECT_TRUE(first.picture == second.picture);
  EXPECT_TRUE(first.sound == second.sound);
  EXPECT_TRUE(std::ranges::any_of(first.sound, [](float sample) { return sample != 0; }))
      << "the drum is heard";
}

}  // namespace
}  // namespace quav
