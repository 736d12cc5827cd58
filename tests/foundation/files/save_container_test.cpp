#include "foundation/files/save_container.h"

#include "foundation/files/aes_encrypter.h"
#include "foundation/files/vfs.h"
#include "foundation/foundation_test.h"

namespace quav {
namespace {

class SaveContainerTest : public FoundationTest {
 public:
  // What is read back from a file of these bytes.
  std::optional<std::string> load(const std::vector<std::byte>& file, std::string_view in = "player") {
    VFS::WriteFile(VFS::CreateFilePath("save", in, "file"), file);
    return VFS::LoadStringFromFile("save", in, "file");
  }
};

TEST_F(SaveContainerTest, TheFormatOfSavedFiles) {
  ASSERT_TRUE(VFS::SaveStringToFile("save", "player", "file", "abc"));
  EXPECT_EQ(VFS::ReadFile("save:player/file"), bytesOf(std::string("SMPL\x03\0\0\0\x30"
                                                                   "abc",
                                                                   12)));
  EXPECT_EQ(VFS::LoadStringFromFile("save", "player", "file"), "abc");

  ASSERT_TRUE(VFS::SaveStringToFile("save", "", "empty", ""));
  EXPECT_EQ(VFS::LoadBytesFromFile("save", "", "empty"), std::vector<std::byte>());
  EXPECT_EQ(VFS::LoadStringFromFile("save", "", "empty"), std::nullopt);
  EXPECT_EQ(VFS::LoadStringFromFile("save", "", "absent"), std::nullopt);
  EXPECT_TRUE(log.empty());
}

TEST_F(SaveContainerTest, OlderFilesAreStillRead) {
  EXPECT_EQ(load(bytesOf("{\"plain\": 1}")), "{\"plain\": 1}");

  // Written by other programs, under the password "tidepool" for the folder "player".
  restart("settings", {{"ProjectGlobalSettings", R"({"stringValues": {"VFS.savePassword": "tidepool"}})"}});
  const std::string text = "pebbles pebbles pebbles pebbles";
  const std::string file(
      "COMP\x1f\0\0\0"
      "\x82\xe0\x79\xd6\xc8\xe2\xa4\x61\xb4\xb2\xcf\x55\xed\x54\x4a\xea"
      "\x63\x8d\x7c\x5e\xee\xe7\x29\xc4\xdf\xd1\x2f\x2a\xc1\x74\x11\x0e",
      40);
  EXPECT_EQ(load(bytesOf(file)), text);
  EXPECT_EQ(load(bytesOf(file), "elsewhere"), std::nullopt);
  EXPECT_EQ(AESEncrypter::Lz4Decrypt(31, AESEncrypter::Lz4Encrypt(bytesOf(text), "a", "b"), "a", "b"),
            bytesOf(text));
}

TEST_F(SaveContainerTest, DamagedFilesGiveNoneAndALine) {
  const std::string_view header("SMPL\x03\0\0\0", 8);
  const auto with = [&](std::size_t place, char byte) {
    std::string file = std::string(header) +
                       "\x30"
                       "abc";
    file[place] = byte;
    return file;
  };
  for (const std::string& file : {std::string("{}"), std::string("SMPL"), std::string("COMP\x01\0\0", 7),
                                  std::string(header), std::string("COMP\x03\0\0\0abc", 11), with(4, 2),
                                  with(4, 4), with(7, '\x7f'), with(7, '\xff'), with(8, '\x40')}) {
    log.clear();
    EXPECT_EQ(load(bytesOf(file)), std::nullopt);
    EXPECT_EQ(log.size(), 1);
  }
}

}  // namespace
}  // namespace quav
