#include "foundation/content/delivery_test.h"
#include "localization/localization_manager.h"

namespace quav {
namespace {

TestContent greeting(std::string_view text) {
  BundleWriter writer("texts");
  writer.add("texts/start", "texts", bytesOf(fmt::format(R"({{"HELLO": {{"en": "{}"}}}})", text)));
  return {{"texts", {writer.write()}}};
}

TEST_F(DeliveryTest, TextsOfTheContentServerTakeThePlaceOfThePackagedOnes) {
  registerLocalizationKinds(engine->assets().kinds());
  const TestContent packaged = greeting("hello"), delivered = greeting("ahoy");
  package(7, packaged);
  registerLocalizationKinds(engine->assets().kinds());
  EXPECT_EQ(Localize_Get("HELLO"), "hello");
  serve(9, delivered);
  finish(manager().Startup());
  manager().OnRequestLargeDownload = nullptr;
  finish(manager().UpdateDLC(9, url()));
  finish(manager().LoadBundleAsync("texts.bundle", true));
  readTextsAgain();
  EXPECT_EQ(Localize_Get("HELLO"), "ahoy");
}

}  // namespace
}  // namespace quav
