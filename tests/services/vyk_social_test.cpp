#include "services/vyk_social.h"

#include <filesystem>

#include "engine/engine.h"
#include "foundation/files/vfs.h"

namespace quav {
namespace {

TEST(VykSocial, WarnsOfRealMoneyOnceOnADevice) {
  const auto folder = std::filesystem::path(testing::TempDir()) / "vyk_social";
  std::filesystem::remove_all(folder);
  for (const bool isFirst : {true, false}) {
    Engine engine{{.data = folder}};
    EXPECT_EQ(VykSocial::takeIAPWarning(), isFirst);
    EXPECT_FALSE(VykSocial::takeIAPWarning());
    EXPECT_EQ(VykSocial::LoadFile(VykSocial::PACK_NAME, "settings"), "1");
    EXPECT_EQ(VykSocial::LoadFile(VykSocial::PACK_NAME, "receipts"), "");
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace quav
