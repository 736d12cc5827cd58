#include "foundation/files/secure_storage.h"

#include "engine/platform/platform.h"
#include "engine/platform/secure_store.h"
#include "foundation/foundation_test.h"

namespace quav {
namespace {

class SecureStorageTest : public FoundationTest {};

TEST_F(SecureStorageTest, KeepsSetsOfTexts) {
  EXPECT_FALSE(SecureStorage::hasProperties("account"));
  EXPECT_TRUE(SecureStorage::getProperties("account")->empty());
  ASSERT_TRUE(SecureStorage::setProperties("account", {{"name", "\"J\u00f6\""}, {"token", ""}}));
  restart();
  EXPECT_TRUE(SecureStorage::hasProperties("account"));
  EXPECT_EQ(SecureStorage::getProperties("account")->at("name"), "\"J\u00f6\"");
  ASSERT_TRUE(SecureStorage::setProperties("account", {}));
  EXPECT_FALSE(SecureStorage::hasProperties("account"));
}

TEST_F(SecureStorageTest, WhatIsNoSetIsNeverTakenForAnEmptyOne) {
  SecureStore& store = engine->platform().secureStore();
  for (const auto* text : {"[1]", "gibberish", "null"}) {
    log.clear();
    store.set("account", text);
    EXPECT_TRUE(SecureStorage::hasProperties("account"));
    EXPECT_EQ(SecureStorage::getProperties("account"), std::nullopt);
    EXPECT_EQ(log, std::vector<std::string>{"KQ.Secure: Unable to decode properties for: account"});
  }
  store.set("account", R"({"number": 1})");
  EXPECT_THROW(SecureStorage::getProperties("account"), CastError);
}

}  // namespace
}  // namespace quav
