#include "foundation/files/vfs.h"
#include "foundation/foundation_test.h"
#include "foundation/xml/crc32.h"
#include "foundation/xml/xml_helper.h"

namespace quav {
namespace {

TEST(Crc32Test, PiecesGiveTheSameAsTheWhole) {
  const auto whole = bytesOf("123456789");
  EXPECT_EQ(Crc32::crc32(0, whole), 0xCBF43926u);
  EXPECT_EQ(Crc32::crc32(0, {}), 0u);
  const std::uint32_t start = Crc32::crc32(0, std::span(whole).first(4));
  EXPECT_EQ(Crc32::crc32(Crc32::crc32(start, {}), std::span(whole).subspan(4)), 0xCBF43926u);
}

using XmlTest = FoundationTest;

TEST_F(XmlTest, AttributesReadByTheirType) {
  pugi::xml_document document;
  document.load_string(
      R"x(<a i="1,000" n="(5)" f="1.5" u="-1" big="9999999999" empty="" t="TRU" T="TRUE"/>)x");
  const pugi::xml_node a = document.child("a");
  const struct {
    const char* name;
    int expected;
  } integers[]{{"i", 1000}, {"n", -5}, {"f", 7}, {"big", 7}, {"empty", 7}, {"missing", 7}};
  for (const auto& [name, expected] : integers)
    EXPECT_EQ(XmlHelper::ReadNumber<std::int32_t>(a, name, 7), expected) << name;
  EXPECT_EQ(XmlHelper::ReadNumber<std::uint32_t>(a, "u", 7), 7u);
  EXPECT_EQ(XmlHelper::ReadNumber<float>(a, "f"), 1.5f);
  EXPECT_EQ(XmlHelper::ReadString(a, "empty", "default"), "");
  EXPECT_TRUE(XmlHelper::ReadBool(a, "t"));
  EXPECT_FALSE(XmlHelper::ReadBool(a, "T", true));
  EXPECT_TRUE(XmlHelper::ReadBool(a, "missing", true));
}

TEST_F(XmlTest, DocumentsAreSavedAndLoaded) {
  pugi::xml_document document;
  pugi::xml_node song = document.append_child("song");
  XmlHelper::WriteNumber(song, "length", 0.1);
  XmlHelper::WriteBool(song, "loud", true);
  XmlHelper::WriteString(song, "title", "<\"é\">");
  XmlHelper::WriteString(song, "singer", "");
  EXPECT_EQ(XmlHelper::ReadString(song, "singer", "somebody"), "");
  ASSERT_TRUE(XmlHelper::SaveXmlDoc(document, "save:songs.xml"));
  const auto loaded = XmlHelper::LoadXmlDoc("save:songs.xml");
  ASSERT_TRUE(loaded);
  song = loaded->child("song");
  EXPECT_EQ(XmlHelper::ReadNumber<double>(song, "length"), 0.1);
  EXPECT_TRUE(XmlHelper::ReadBool(song, "loud"));
  EXPECT_EQ(XmlHelper::ReadString(song, "title"), "<\"é\">");

  log.clear();
  EXPECT_FALSE(XmlHelper::SaveXmlDoc(document, "nowhere:songs.xml"));
  EXPECT_FALSE(XmlHelper::LoadXmlDoc("save:missing.xml"));
  EXPECT_EQ(log.back(), "ERROR: Couldn't open file: 'save:missing.xml'\n");
  VFS::WriteFile("save:broken.xml", bytesOf("<a><b></a>"));
  EXPECT_FALSE(XmlHelper::LoadXmlDoc("save:broken.xml"));
  restart("settings", {{"words", "<words/>"}}, "bytes");
  EXPECT_TRUE(XmlHelper::LoadXmlFromResource("settings/words"));
  EXPECT_FALSE(XmlHelper::LoadXmlFromResource("settings/others"));
}

}  // namespace
}  // namespace quav
