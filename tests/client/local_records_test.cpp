#include "client/local/bulletin_list.h"
#include "client/local/local_ad_data.h"
#include "client/local/player_options.h"
#include "client/local/reliable_login_info.h"
#include "model/player/player_info.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

template <class T>
std::string text(const T& record) {
  return recordBuilder(record).build().ToString();
}

// How often something was raised.
template <class... Args>
struct Count : Tracked {
  explicit Count(Event<Args...>& event) {
    event.subscribe(this, [this](Args...) { ++times; });
  }
  int times = 0;
};

// --- options

constexpr const char* freshOptions =
    R"({"mute_ambience":false, "push_notifications":true, "field_of_view":10, )"
    R"("remove_obstacle_confirmation":true, "contextbar_state":true, "decoration_hint":false, )"
    R"("camera_settings":{}, "new_entities":[], "uncelebrated_levels":[], "rate":{"revision":0, "level":0}, )"
    R"("notification_prefs":{"false_notification_prefs":[]}})";

TEST(PlayerOptions, ReadWhatOlderFilesHave) {
  const TestCatalogue catalogue;
  PlayerOptions options;
  EXPECT_EQ(text(options), freshOptions);
  options.SetContextBarState(false);
  options.SetMuteAmbience(true);
  readRecord(options, 0, readJson(R"({"camera_settings": {
      "1": {"x": "1,5", "y": "-2", "z": "1E+20", "zoom": "0.25"}, "2": {"x": "1", "y": "2", "z": "3"},
      "home": {"x": "1", "y": "2", "z": "3", "zoom": "4"}, "3": {"x": "far", "y": "2", "z": "3", "zoom": "4"}},
      "sound_volume": 30,
      "new_entities": [99], "notification_prefs": {"false_notification_prefs": ["RIFT_COMPLETE", "OLD"]}})"));
  EXPECT_TRUE(options.contextBarOpen);
  EXPECT_TRUE(options.muteAmbience);  // what is missing stays
  EXPECT_EQ(options.getIslandCameraSettings(1).position, Vec3(1.5f, -2, 1e20f));
  EXPECT_EQ(options.getIslandCameraSettings(1).zoom, 0.25f);
  for (const std::int32_t island : {2, 3}) EXPECT_EQ(options.getIslandCameraSettings(island).zoom, 0);
  EXPECT_TRUE(options.GetPref("CAVE_COMPLETE"));
  EXPECT_FALSE(options.GetPref("RIFT_COMPLETE"));
  EXPECT_FALSE(options.GetPref("OLD"));

  PlayerOptions again;
  readRecord(again, 0, readJson(text(options)));
  EXPECT_EQ(text(again), text(options));
  EXPECT_TRUE(again.GetPref("OLD"));
  EXPECT_EQ(again.getIslandCameraSettings(1).position, Vec3(1.5f, -2, 1e20f));
}

TEST(PlayerOptions, AreKeptWhenTheyChange) {
  const TestCatalogue catalogue;
  struct Kind : EntityStatic {
    explicit Kind(EntityType type) : EntityStatic(type) {}
  };
  const Kind monster(EntityType::MONSTER), portrait(EntityType::PORTRAIT);
  PlayerOptions options;
  const Count kept(options.Changed), news(options.NewEntitesChanged);
  options.SetFieldOfView(10);
  options.SetEntityNew(monster, false);
  options.SetEntityNew(portrait, true);
  EXPECT_EQ(kept.times, 0);
  options.SetEntityNew(monster, true);
  options.SetEntityNew(monster, true);
  EXPECT_EQ(news.times, 1);
  options.SetFieldOfView(12);
  options.SetPref("CAVE_COMPLETE", false);
  EXPECT_EQ(kept.times, 3);
}

// --- bulletins

TEST(BulletinList, RemembersWhatThePlayerHasSeen) {
  BulletinList news(BulletinListType::LIST_TYPE_NEWS), links(BulletinListType::LIST_TYPE_SOCIAL_LINKS);
  NativeAd ad;
  ad.id = 42;
  for (BulletinList* list : {&news, &links}) {
    list->fill({ad});
    EXPECT_TRUE(list->getUnseenNews());
    list->userSawNews();
    EXPECT_FALSE(list->getUnseenNews());
    list->fill({ad});
    EXPECT_TRUE(list->getUnseenNews()) << "nobody has opened it";
  }
  EXPECT_EQ(news.entryList().at(0).id, "NativeAd_42");
  EXPECT_EQ(links.entryList().at(0).id, "NativeAd_42_1");

  const Count kept(news.Changed);
  news.addSeenNewsId("NativeAd_42");
  news.addSeenNewsId("NativeAd_42");
  EXPECT_EQ(kept.times, 1);
  news.fill({ad});
  EXPECT_FALSE(news.getUnseenNews());
  EXPECT_EQ(text(news), R"({"viewed_keys":["NativeAd_42"], "deleted_keys":[], "last_timestamp":-1})");
  news.addDeletedNewsId("NativeAd_42");
  EXPECT_FALSE(news.hasNewsBeenViewed("NativeAd_42"));

  readRecord(news, 0, readJson(R"({"viewed_keys": ["a", "b", "a"]})"));
  EXPECT_EQ(text(news), R"({"viewed_keys":["a", "b"], "deleted_keys":["NativeAd_42"], "last_timestamp":0})");
  EXPECT_TRUE(text(links).starts_with(R"({"social_viewed_keys":)"));
}

// --- advertisements

TEST(LocalAdData, ANativeAdStaysForAQuarterOfAnHour) {
  using enum LocalAdData::TimestampKeys;
  constexpr std::int64_t start = 1'700'000'000'000, quarter = 900'000;
  LocalAdData ads;
  EXPECT_EQ(ads.getTime(NATIVE_AD), -1);
  EXPECT_TRUE(ads.LoadNewNativePlacement(ServerTime(start)));
  ads.CacheNativeAd({}, ServerTime(start));
  EXPECT_FALSE(ads.LoadNewNativePlacement(ServerTime(start + quarter - 1)));
  EXPECT_TRUE(ads.LoadNewNativePlacement(ServerTime(start + quarter)));
  const char* saved = R"({"timeStamps":[["island_load_ad", 5], ["native_ad", 1700000000000]]})";
  readRecord(ads, 0, readJson(R"({"timeStamps": [["island_load_ad", 5]]})"));
  EXPECT_EQ(text(ads), saved);
  EXPECT_EQ(ads.getTime(ISLAND_LOAD_AD), 5);
  ads.modifyTime(ISLAND_LOAD_AD, ServerTime(6));
  EXPECT_EQ(ads.getTime(ISLAND_LOAD_AD), 6);
}

// --- who is signed in

TEST(ReliableLoginInfo, KnowsMoreAndMore) {
  const PlayerInfo ann(0, readJson(R"({"user_game_id": "ann", "display_name": "Ann", "level": 7})"));
  ReliableLoginInfo info;
  const Count told(info.loginUpdate);
  int reads = 0;
  const auto unknown = [&](const std::string&) { return ++reads, std::optional<PlayerInfo>(); };
  info.update("", nullptr, unknown);
  EXPECT_EQ(told.times, 0);
  for (int frame = 0; frame < 3; ++frame) info.update("ann", nullptr, unknown);
  EXPECT_EQ(info.userGameId, "ann");
  EXPECT_EQ(info.level, -1);
  EXPECT_EQ(std::pair(told.times, reads), std::pair(1, 1));
  for (int frame = 0; frame < 3; ++frame) info.update("ann", &ann, unknown);
  EXPECT_EQ(info.displayName, "Ann");
  EXPECT_EQ(info.level, 7);
  EXPECT_EQ(told.times, 2);
  info.update("", nullptr, unknown);
  EXPECT_EQ(info.userGameId, "");
  EXPECT_FALSE(info.displayName);
  info.update("ann", nullptr, [&](const std::string&) { return std::optional(ann); });
  EXPECT_EQ(info.level, 7);
  EXPECT_EQ(told.times, 3);
}

}  // namespace
}  // namespace quav
