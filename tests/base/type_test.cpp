#include "base/type.h"

#include <gtest/gtest.h>

#include <array>

namespace quav {
namespace {

enum class Side { left, right };
constexpr auto enumNames(Side) { return std::array{"left", "right"}; }

struct Size {
  int width = 0, height = 0;
  static void describe(TypeBuilder<Size>& type) {
    type.field("width", &Size::width);
    type.field("height", &Size::height);
  }
};

class Widget {
 public:
  std::uint8_t alpha = 255;
  Side side = Side::left;
  std::vector<Size> sizes;
  std::optional<std::string> tip;
  int clicks = 0;

  void click() { ++clicks; }
  void clickTimes(int times) { clicks += times; }

  static void describe(TypeBuilder<Widget>& type) {
    type.field("alpha", &Widget::alpha);
    type.field("side", &Widget::side);
    type.field("sizes", &Widget::sizes);
    type.field("tip", &Widget::tip);
    type.operation("Click", &Widget::click);
    type.operation("ClickTimes", &Widget::clickTimes);
  }
};

class Button : public Widget {
 public:
  const std::string& label() const { return label_; }
  void setLabel(const std::string& label) { label_ = "<" + label + ">"; }

  static void describe(TypeBuilder<Button>& type) {
    type.base<Widget>();
    type.field("label", &Button::label, &Button::setLabel);
  }

 private:
  std::string label_;
};

class Plain : public Button {};  // describes nothing

class TypeTest : public testing::Test {
 protected:
  void set(const char* field, const Value& value) {
    const Type::Field* found = type.findField(field);
    ASSERT_TRUE(found) << field;
    found->set(*found, &button, value, context);
  }
  Value get(const char* field) {
    const Type::Field* found = type.findField(field);
    return found->get(*found, &button, context);
  }
  void call(const char* operation, const Value& argument = {}) {
    const Type::Operation* found = type.findOperation(operation);
    found->call(*found, &button, argument, context);
  }

  const Type& type = typeOf<Button>();
  Button button;
  FieldContext context;
};

TEST_F(TypeTest, KnowsNamesAndBases) {
  EXPECT_EQ(type.name(), "Button");
  EXPECT_TRUE(type.fullName().starts_with("quav::")) << type.fullName();
  EXPECT_TRUE(type.isA(typeOf<Widget>()) && type.isA(type));
  EXPECT_FALSE(typeOf<Widget>().isA(type));
  EXPECT_EQ(type.fields().size(), 1u);
  EXPECT_EQ(type.findField("nothing"), nullptr);
  EXPECT_EQ(type.findOperation("click"), nullptr);
}

TEST_F(TypeTest, SetsAndGetsFieldsOfItselfAndItsBases) {
  set("label", "OK");
  set("alpha", 7);
  set("side", "right");
  Table size;
  size["height"] = 3;
  set("sizes", List{size, Table()});
  set("tip", "press me");
  EXPECT_EQ(button.label(), "<OK>");
  EXPECT_EQ(button.alpha, 7);
  EXPECT_EQ(button.side, Side::right);
  EXPECT_EQ(button.sizes.at(0).height, 3);
  EXPECT_EQ(button.tip, "press me");

  EXPECT_EQ(get("side").text(), "right");
  EXPECT_EQ(get("sizes").list().at(0).table().find("height")->integer(), 3);
  set("tip", nullptr);
  EXPECT_TRUE(get("tip").isNull());
}

TEST_F(TypeTest, RefusesWhatDoesNotFit) {
  set("alpha", 7);
  EXPECT_THROW(set("alpha", 256), OverflowError);
  EXPECT_THROW(set("alpha", "7"), CastError);
  EXPECT_THROW(set("side", "middle"), NotFoundError);
  Table unknown;
  unknown["depth"] = 1;
  EXPECT_THROW(set("sizes", List{unknown}), NotFoundError);
  EXPECT_EQ(button.alpha, 7);
  EXPECT_TRUE(button.sizes.empty());
}

TEST_F(TypeTest, CallsOperations) {
  EXPECT_FALSE(type.findOperation("Click")->takesArgument);
  EXPECT_TRUE(type.findOperation("ClickTimes")->takesArgument);
  call("Click");
  call("ClickTimes", 10);
  EXPECT_EQ(button.clicks, 11);
  EXPECT_THROW(call("ClickTimes", "often"), CastError);
}

TEST_F(TypeTest, AClassThatDescribesNothingIsNotItsBase) {
  EXPECT_EQ(typeOf<Plain>().name(), "Plain");
  EXPECT_EQ(typeOf<Plain>().fields().size(), 0u);
}

}  // namespace
}  // namespace quav
