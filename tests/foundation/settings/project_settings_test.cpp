#include "foundation/settings/project_settings.h"

#include "foundation/device/client_version.h"
#include "foundation/foundation_test.h"

namespace quav {
namespace {

class ProjectSettingsTest : public FoundationTest {};

TEST_F(ProjectSettingsTest, WhatIsNotSetReadsAsTheCallerSays) {
  EXPECT_EQ(ProjectSettings::GlobalSettings().getSetting("AnimController2D.maxUpdateRate", 30.f), 30);
  EXPECT_EQ(ProjectSettings::GlobalSettings().getSetting("SVN_REVISION", ""), "");
  EXPECT_FALSE(ProjectSettings::UserSettings().getSetting("ServerSettings.serverEnabled", false));
  EXPECT_TRUE(log.empty());
}

TEST_F(ProjectSettingsTest, TypesAndFilesDoNotMix) {
  restart("settings",
          {{"ProjectGlobalSettings", R"({"floatValues": {"rate": 12.5}, "boolValues": {"on": true}})"}});
  ProjectSettings& global = ProjectSettings::GlobalSettings();
  EXPECT_EQ(&global, &ProjectSettings::GetInstance("ProjectGlobalSettings"));
  EXPECT_EQ(global.getSetting("rate", 1.f), 12.5f);
  EXPECT_FALSE(global.hasSetting<std::int32_t>("rate"));
  EXPECT_FALSE(ProjectSettings::UserSettings().hasSetting<bool>("on"));

  global.setSetting("on", 7);
  global.setSetting("on", "yes");
  EXPECT_TRUE(global.getSetting("on", false));
  EXPECT_EQ(ProjectSettings::GlobalSettings().getSetting("on", 0), 7);
  EXPECT_EQ(global.getSetting("on", "no"), "yes");
}

struct Toolbar {
  struct Button {};
};

TEST_F(ProjectSettingsTest, AClassHasSettingsOfItsOwn) {
  ProjectSettings& user = ProjectSettings::UserSettings();
  using Own = ProjectSettingsExtensions;
  Own::SetSetting<std::int32_t, Toolbar>(user, "width", 12);
  EXPECT_EQ((Own::GetSetting<std::int32_t, Toolbar>(user, "width", 1)), 12);
  EXPECT_EQ((Own::GetSetting<std::int32_t, Toolbar::Button>(user, "width", 1)), 1);
  EXPECT_EQ(Own::GetCachedKey<ProjectSettings>("width"), "quav.ProjectSettings_width");
  EXPECT_TRUE(Own::GetCachedKey<Toolbar::Button>("width").ends_with(".Toolbar+Button_width"));
}

TEST_F(ProjectSettingsTest, TheBuildSaysWhichItIs) {
  EXPECT_EQ(ClientVersion::Revision(), 0);
  restart("settings", {{"version", R"({"revision": 17796, "hash": "1f2e"})"}});
  EXPECT_EQ(ClientVersion::Revision(), 17796);
  EXPECT_EQ(ClientVersion::Hash(), "1f2e");
  EXPECT_EQ(ClientVersion::GetClientBuild(), "1");
}

}  // namespace
}  // namespace quav
