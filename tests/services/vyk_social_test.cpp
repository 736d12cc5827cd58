#include "services/vyk_social.h"

#include "engine/engine.h"
#include "engine/platform/temporary_folder.h"
#include "foundation/files/vfs.h"

namespace quav {
namespace {

TEST(VykSocial, WarnsOfRealMoneyOnceOnADevice) {
  const TemporaryFolder folder;
  for (const bool isFirst : {true, false}) {
    Engine engine{{.data = folder.path}};
    EXPECT_EQ(VykSocial::takeIAPWarning(), isFirst);
    EXPECT_FALSE(VykSocial::takeIAPWarning());
    EXPECT_EQ(VykSocial::LoadFile(VykSocial::PACK_NAME, "settings"), "1");
    EXPECT_EQ(VykSocial::LoadFile(VykSocial::PACK_NAME, "receipts"), "");
  }
}

}  // namespace
}  // namespace quav
