#include "menus/links/deep_link.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

TEST(DeepLink, IsAnAddressOfTheGame) {
  using Keys = std::map<std::string, std::string>;
  const auto expect = [](const char* address, const char* action, const Keys& keys) {
    const auto link = DeepLink::parse(address);
    ASSERT_TRUE(link) << address;
    EXPECT_EQ(link->action, action) << address;
    EXPECT_EQ(link->keys, keys) << address;
  };
  expect("vyk://game/island?islandid=3&tab=monster", "island", {{"islandid", "3"}, {"tab", "monster"}});
  expect("VykQuav://any/where/store#top", "store", {});
  expect("https://LINK.quav.example/store?id=a=b&id=c%20d=e&alone", "store", {{"id", "c%20d"}});
  expect("vyk://game/store/", "store/", {});
  for (const char* address :
       {"", "vyk:", "vyk:store?id=monster", "vyk://game", "vyk://game/", "https://evil.example/store",
        "https://link.quav.example@evil.example/store", "https://link.quav.example.evil.example/store",
        "file://link.quav.example/store", "javascript://vyk/store", "vyk://game/sto\nre", "/store"}) {
    EXPECT_FALSE(DeepLink::parse(address)) << address;
  }
}

}  // namespace
}  // namespace quav
