#include "foundation/reflection/encapsulation.h"

#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "foundation/foundation_test.h"

namespace quav {
namespace {

class Lamp : public Component {
 public:
  static void describe(TypeBuilder<Lamp>& type) {
    type.base<Component>();
    type.field("power", &Lamp::power_);
    type.operation("Dim", &Lamp::dim);
    type.operation("Off", &Lamp::off);
  }

 private:
  void dim(int by) { power_ -= by; }
  void off() { power_ = 0; }
  int power_ = 60;
};
class Lantern : public Lamp {
 public:
  static void describe(TypeBuilder<Lantern>& type) { type.base<Lamp>(); }
};

using EncapsulationTest = FoundationTest;

TEST_F(EncapsulationTest, ReachesMembersByName) {
  engine->assets().componentTypes().add<Lantern>();
  const Type* type = Encapsulation::GetType(typeOf<Lantern>().fullName());
  ASSERT_EQ(type, &typeOf<Lantern>());
  EXPECT_TRUE(Encapsulation::InheritsFrom(*type, typeOf<Lamp>()));
  EXPECT_FALSE(Encapsulation::InheritsFrom(typeOf<Lamp>(), *type));
  EXPECT_EQ(Encapsulation::GetType("quav::Nothing"), nullptr);
  EXPECT_EQ(Encapsulation::GetType(""), nullptr);

  Component& lantern = engine->scene().create("lantern").add<Lantern>();
  Encapsulation::CallVoidMethod(lantern, "Dim", 20);
  EXPECT_EQ(Encapsulation::GetField<int>(lantern, "power"), 40);
  Encapsulation::SetField(lantern, "power", 5);
  Encapsulation::CallVoidMethod(lantern, "Off");
  EXPECT_EQ(Encapsulation::GetField<int>(lantern, "power"), 0);

  EXPECT_THROW(Encapsulation::GetField(lantern, "colour"), NotFoundError);
  EXPECT_THROW(Encapsulation::SetField(lantern, "power", "bright"), CastError);
  EXPECT_THROW(Encapsulation::CallVoidMethod(lantern, "Off", 3), NotFoundError);
  EXPECT_TRUE(log.back().find("Failed to match method Off on ") != std::string::npos) << log.back();
}

}  // namespace
}  // namespace quav
