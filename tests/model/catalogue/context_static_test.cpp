#include "model/catalogue/context_static.h"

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
  EXPECT_FALSE(context.ContainsButton("Cheat"));
}

}  // namespace
}  // namespace quav
