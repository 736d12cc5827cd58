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

TEST(VykSocial, ReadsTextsThatAreScrambled) {
  const TemporaryFolder folder;
  Engine engine{{.data = folder.path}};
  VykSocial::setupFileSystem("pack");
  const auto readsAs = [](std::string_view file) {
    VykSocial::SaveFile("pack", "file", file);
    return VykSocial::LoadFile("pack", "file");
  };
  const std::string plain = R"({"Möwe":"🐚","sings":true})";
  EXPECT_EQ(readsAs("LwBrAAkAswBAADYAbQB0AGUACdhO3GsAaABnAEQAOgAhACkANAAWAG4APQA2ADAAUgAuAA=="), plain);
  EXPECT_EQ(readsAs(plain), plain);
  for (const char* other : {"1", "no base64!", "LwBr"}) EXPECT_EQ(readsAs(other), other);
  EXPECT_EQ(VykSocial::XORencrypt(VykSocial::XORencrypt(plain)), plain);
}

}  // namespace
}  // namespace quav
