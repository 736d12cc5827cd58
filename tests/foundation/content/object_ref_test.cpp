#include "foundation/content/object_ref.h"

#include <gtest/gtest.h>

#include "foundation/content/dlc_asset.h"
#include "foundation/content/texture_packer_tpp.h"

namespace quav {
namespace {

FieldContext plain;

template <class R>
R read(const Value& value) {
  R reference;
  FieldTraits<R>::read(reference, value, plain);
  return reference;
}

TEST(ObjectRefTest, ContentNamesThemByPathBehindAnAtSign) {
  EXPECT_EQ(read<TemplateRef>("@island/palm").guid, "island/palm");
  EXPECT_TRUE(read<TemplateRef>("").isNull());
  EXPECT_TRUE(read<TemplateRef>({}).isNull());
  EXPECT_THROW(read<TemplateRef>("island/palm"), FormatError);
  EXPECT_EQ(FieldTraits<TemplateRef>::write(TemplateRef("island/palm"), plain).text(), "@island/palm");
  EXPECT_TRUE(FieldTraits<TemplateRef>::write({}, plain).isNull());
}

TEST(ObjectRefTest, ASpriteIsAPictureAndAName) {
  using Parts = std::pair<std::string, std::string>;
  EXPECT_EQ(read<SpriteRef>("@ui/icons|star").splitGuid(), Parts("ui/icons", "star"));
  EXPECT_EQ(SpriteRef("ui/leaf").splitGuid(), Parts("ui/leaf", "leaf"));
  EXPECT_EQ(SpriteRef().splitGuid(), Parts());
}

struct Song : DLCAsset {
  using DLCAsset::DLCAsset;
};
struct SongRef : DLCAssetRef<Song> {
  using DLCAssetRef::DLCAssetRef;
  std::shared_ptr<Song> getRunTimeData(DLCAsset::AssetId id) const override {
    ++asked;
    return std::make_shared<Song>(id);
  }
  mutable int asked = 0;
};

TEST(DLCAssetTest, NumbersComeFromGuidsAndFindTheirAssetOnce) {
  EXPECT_EQ(DLCStringExtensions::Hash64("abc"), -3351804022671199651);
  EXPECT_TRUE(DLCAsset::AssetId(std::string_view()).IsNull());

  SongRef song(DLCAsset::AssetId(5));
  const auto first = song.Object();
  song.setAssetID(5);
  EXPECT_EQ(song.Object(), first);
  song.setAssetID(6);
  EXPECT_EQ(song.Object()->Id(), 6);
  EXPECT_EQ(song.asked, 2);
  song.setObject(nullptr);
  EXPECT_TRUE(song.IsNull());
  EXPECT_EQ(song, SongRef());
}

TEST(TexturePackerTest, KnowsItsScales) {
  using Size = TexturePackerTPP::ReferenceSize;
  EXPECT_EQ(TexturePackerTPP::GetReferenceScale(Size::Quarter), 0.25f);
  EXPECT_EQ(TexturePackerTPP::GetReferenceScale(Size::Four), 4);
}

}  // namespace
}  // namespace quav
