/*
 * Checks how a context's buttons are found and parsed. One test fills the three button lists by
 * hand and looks buttons up by name; the other loads a small XML document and compares the lists
 * that come out of it.
 */
#include "model/catalogue/context_static.h"

#include "model/catalogue/context.h"

namespace quav {
namespace {

TEST(ContextStatic, DevelopmentButtonsDoNotCount) {
  const auto button = [](const char* name) {
    auto made = std::make_shared<ContextButtonStatic>();
    made->setName(name);
    return made;
  };
  ContextStatic context;
  context.VisibleButtons = {button("Sell")};
  context.HiddenButtons = {button("Move")};
  context.DevelopmentOnlyButtons = {button("Cheat")};
  EXPECT_TRUE(context.ContainsButton("Sell"));
  EXPECT_TRUE(context.ContainsButton("Move"));
  // Cheat sits in a list of the same object, but the lookup covers just the visible and hidden
  // lists.
  EXPECT_FALSE(context.ContainsButton("Cheat"));
}

TEST(Context, IsReadFromXml) {
  pugi::xml_document text;
  ASSERT_TRUE(text.load_string(R"(<context id="monster">
    <visible>
      <button id="sell" imageName="coin" imageAtlas="hud" function="SellEntity" parameters="now"/>
      <button id="move" imageName="arrows" imageAtlas="hud" function="MoveEntity"/>
    </visible>
  </context>)"));
  const Context context(text.document_element());
  EXPECT_EQ(context.id, "monster");
  // The XML has no hidden element, which must give an empty list rather than an error.
  EXPECT_TRUE(context.HiddenButtonArray().empty());
  std::string buttons;
  for (const ContextButton& button : context.VisibleButtonArray()) {
    // One joined string also pins order and count; move has no parameters attribute, hence its
    // empty parentheses.
    buttons += button.id + " " + button.imageAtlas + "/" + button.imageName + " " + button.function + "(" +
               button.parameters + ") ";
  }
  EXPECT_EQ(buttons, "sell hud/coin SellEntity(now) move hud/arrows MoveEntity() ");
}

}  // namespace
}  // namespace quav
