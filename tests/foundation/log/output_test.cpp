#include "foundation/log/output.h"

#include "foundation/foundation_test.h"

namespace quav {
namespace {

class OutputTest : public FoundationTest {
 public:
  ~OutputTest() override { Output::SetSettings({}); }
};

TEST_F(OutputTest, SettingsDecideForEachTagWhatIsWritten) {
  Output::SetSettings({{{"quiet", TagSettings::None},
                        {"bare", TagSettings::Info | TagSettings::Warning, false},
                        {"twice", TagSettings::None},
                        {"twice", TagSettings::Error}}});
  for (const auto* tag : {"quiet", "bare", "twice", "unlisted", ""}) {
    Output::Log(tag, "{} info", 1);
    Output::LogWarning(tag, "warning");
    Output::LogError(tag, "error");
    Output::LogException(tag, RangeError("broken"), "exception");
    Output::Assert(true, tag, "held");
    Output::Assert(false, tag, "assertion");
  }
  EXPECT_EQ(log, (std::vector<std::string>{"1 info", "warning",                 // bare
                                           "twice: error", "twice: assertion",  // twice
                                           "unlisted: 1 info", "unlisted: warning", "unlisted: error",
                                           "unlisted: exception\nbroken",
                                           "unlisted: assertion",  //
                                           "Undefined: 1 info", "Undefined: warning", "Undefined: error",
                                           "Undefined: exception\nbroken", "Undefined: assertion"}));
}

TEST_F(OutputTest, LinesOfEveryKindHaveTheirLevel) {
  for (const auto& [kind, level] : {std::pair(LogKind::log, TagSettings::Info),
                                    {LogKind::warning, TagSettings::Warning},
                                    {LogKind::error, TagSettings::Error},
                                    {LogKind::assertion, TagSettings::Exception},
                                    {LogKind::exception, TagSettings::Exception}}) {
    Output::SetSettings({{{"a", level}}});
    Output::LogFormat("a", kind, "{}", 1);
    Output::SetSettings({{{"a", ~level}}});
    Output::LogFormat("a", kind, "{}", 2);
  }
  EXPECT_EQ(log, std::vector<std::string>(5, "a: 1"));
}

TEST_F(OutputTest, TheUsersSettingsGoBeforeTheUsualOnes) {
  const std::string quiet = R"({"settings": [{"name": "a", "level": 0}]})";
  restart("settings", {{"TaggedLogger_Default", quiet}});
  Output::LoadTagSettings();
  Output::Log("a", "unheard");
  restart("settings", {{"TaggedLogger_Default", quiet}, {"TaggedLogger_User", R"({"settings": []})"}});
  Output::LoadTagSettings();
  Output::Log("a", "heard");
  EXPECT_EQ(log, std::vector<std::string>{"a: heard"});

  restart("settings", {{"TaggedLogger_User", R"({"settings": [{"level": "loud"}]})"}});
  Output::LoadTagSettings();
  Output::Log("a", "heard");
  ASSERT_EQ(log.size(), 2);  // what is wrong with the file, too
  EXPECT_EQ(log[1], "a: heard");
}

}  // namespace
}  // namespace quav
