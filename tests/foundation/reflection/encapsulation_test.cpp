#include "foundation/reflection/encapsulation.h"

#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "foundation/foundation_test.h"
#include "foundation/reflection/full_name.h"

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
  const Type* type = Encapsulation::GetType(fullNameOf(typeOf<Lantern>()));
  ASSERT_EQ(type, &typeOf<Lantern>());
  EXPECT_TRUE(Encapsulation::InheritsFrom(*type, typeOf<Lamp>()));
  EXPECT_FALSE(Encapsulation::InheritsFrom(typeOf<Lamp>(), *type));
  EXPECT_EQ(Encapsulation::GetType("quav.Nothing"), nullptr);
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

// --- what content cannot reach

class Audible {
 public:
  virtual ~Audible() = default;
  virtual int loudness() const = 0;
};

template <class T>
class Keeper {
 public:
  virtual ~Keeper() = default;
  static void reflect(MemberBuilder<Keeper>& members) {
    members.field("kept", &Keeper::kept_, Visibility::Private);
    members.field("label", &Keeper::label_, Visibility::Protected);
  }

 private:
  T kept_ = 3;
  std::string label_ = "kept";
};

class Bell : public Keeper<int>, public Audible {
 public:
  static void describe(TypeBuilder<Bell>& type) { type.base<Keeper<int>>(); }
  static void reflect(MemberBuilder<Bell>& members) {
    members.implements<Audible>();
    members.field("weight", &Bell::weight_, Visibility::Private);
    members.field("made", &Bell::made);
    members.property("Loudness", &Bell::loudness, &Bell::setLoudness);
    members.property("IsHeavy", &Bell::isHeavy);
    members.method("Ring", static_cast<int (Bell::*)(int)>(&Bell::ring));
    members.method("Ring", static_cast<std::string (Bell::*)(const std::string&)>(&Bell::ring));
    members.method("Mix", &Bell::mix, Visibility::Private);
    members.method("Louder", &Bell::louder);
    members.event("Rung", &Bell::Rung);
  }

  int loudness() const override { return loudness_; }
  static inline int made = 1;

 private:
  int ring(int times) {
    Rung(times);
    return times * loudness_;
  }
  std::string ring(const std::string& tune) { return tune + "!"; }
  double mix(int a, int b, float c, bool d, const std::string& e, std::int64_t f) {
    return a * 100 + b * 10 + c + (d ? 0.5 : 0) + static_cast<double>(e.size() * 1000) +
           static_cast<double>(f);
  }
  static Audible* louder(Audible& a, Audible* b) { return b && b->loudness() > a.loudness() ? b : &a; }
  bool isHeavy() const { return weight_ > 10; }
  void setLoudness(int loudness) { loudness_ = loudness; }

  Event<int> Rung;
  int weight_ = 7, loudness_ = 2;
};

struct Listener : Tracked {
  void hear(int times) { heard += times; }
  void misunderstand(const std::string&) {}
  int heard = 0;
};

class ReflectionTest : public EncapsulationTest {
 public:
  ReflectionTest() {
    Encapsulation::Register<Keeper<int>>();
    Encapsulation::Register<Bell>();
  }
  Bell bell;
  const Type& type = typeOf<Bell>();
};

TEST_F(ReflectionTest, FieldsAndProperties) {
  EXPECT_EQ(Encapsulation::GetField<int>(bell, "weight"), 7);
  Encapsulation::SetField(bell, "weight", 12);
  EXPECT_TRUE(Encapsulation::GetProperty<bool>(bell, "IsHeavy"));
  EXPECT_THROW(Encapsulation::SetProperty(bell, "IsHeavy", false), NotFoundError);
  Encapsulation::SetProperty(bell, "Loudness", 5);
  EXPECT_EQ(Encapsulation::GetProperty<int>(type, bell, "Loudness"), 5);
  EXPECT_EQ(bell.loudness(), 5);

  // What a base keeps to itself is only found in that base.
  EXPECT_EQ(Encapsulation::GetField<std::string>(bell, "label"), "kept");
  EXPECT_THROW(Encapsulation::GetField(bell, "kept"), NotFoundError);
  EXPECT_EQ((Encapsulation::GetField<Keeper<int>, int>(bell, "kept")), 3);
  Encapsulation::SetField<Keeper<int>, int>(bell, "kept", 4);
  EXPECT_EQ((Encapsulation::GetField<Keeper<int>, int>(bell, "kept")), 4);

  // Static members belong to no object, and the first that was found stays.
  EXPECT_THROW(Encapsulation::GetField(bell, "made"), NotFoundError);
  EXPECT_EQ(Encapsulation::GetField<int>(type, nullptr, "made"), 1);
  EXPECT_EQ(Encapsulation::GetField<int>(bell, "made"), 1);
  EXPECT_EQ(Encapsulation::GetFieldInfo(type, nullptr, "weight"),
            Encapsulation::GetFieldInfo(type, bell, "weight"));

  EXPECT_THROW(Encapsulation::GetField(type, nullptr, "weight"), CastError);
  EXPECT_THROW(Encapsulation::GetField(nullptr, "weight"), NotFoundError);
  EXPECT_THROW(Encapsulation::GetField<std::string>(bell, "weight"), CastError);
  EXPECT_THROW(Encapsulation::SetField(bell, "weight", "heavy"), CastError);
  EXPECT_THROW(Encapsulation::SetField(bell, "weight", nullptr), CastError);
  Listener stranger;
  EXPECT_THROW(Encapsulation::GetField(type, stranger, "weight"), CastError);
}

TEST_F(ReflectionTest, MethodsByTheTypesOfTheirArguments) {
  for (int i = 0; i < 2; ++i) {  // found, and known
    EXPECT_EQ(Encapsulation::CallMethod<int>(bell, "Ring", 3), 6);
    EXPECT_EQ(Encapsulation::CallMethod<std::string>(bell, "Ring", "ding"), "ding!");
    EXPECT_EQ(Encapsulation::CallMethod<double>(bell, "Mix", 1, 2, 3.f, true, "four", std::int64_t{5}),
              4128.5);
  }
  Encapsulation::CallVoidMethod(bell, "Ring", 1);
  const Untyped rung = Encapsulation::CallMethod(type, bell, "Ring", typeOf<int>(), {{typeOf<int>(), 4}});
  EXPECT_EQ(rung.as<int>(), 8);

  Bell other;
  Encapsulation::SetProperty(other, "Loudness", 9);
  EXPECT_EQ((Encapsulation::CallMethod<Audible*>(type, nullptr, "Louder", &bell, &other)), &other);
  EXPECT_EQ((Encapsulation::CallMethod<Audible*, Audible*, Bell*>(type, nullptr, "Louder", &bell, nullptr)),
            &bell);
  EXPECT_TRUE(log.empty());

  EXPECT_THROW(Encapsulation::CallMethod<bool>(bell, "Ring", 2.5), NotFoundError);
  EXPECT_EQ(log.back(), "INTERNAL_UNWRAPPER: Failed to match method Ring on " + fullNameOf(type));
  EXPECT_THROW(Encapsulation::CallVoidMethod(type, nullptr, "Mix"), NotFoundError);
  EXPECT_THROW(
      Encapsulation::CallVoidMethod(bell, "Ring", Encapsulation::Arguments{{typeOf<int>(), "three"}}),
      CastError);
}

TEST_F(ReflectionTest, Events) {
  Listener listener;
  Encapsulation::RegisterEvent(type, bell, "Rung", &listener, &Listener::hear);
  Encapsulation::CallVoidMethod(bell, "Ring", 3);
  Encapsulation::UnregisterEvent(type, bell, "Rung", &listener, &Listener::hear);
  Encapsulation::CallVoidMethod(bell, "Ring", 3);
  EXPECT_EQ(listener.heard, 3);
  EXPECT_THROW(Encapsulation::RegisterEvent(type, bell, "Rung", &listener, &Listener::misunderstand),
               CastError);
  EXPECT_THROW(Encapsulation::RegisterEvent(type, bell, "Cracked", &listener, &Listener::hear),
               NotFoundError);
}

TEST_F(ReflectionTest, ClassesInheritFromInterfacesAndTemplates) {
  EXPECT_EQ(Encapsulation::GetType(fullNameOf(type)), &type);
  EXPECT_TRUE(Encapsulation::InheritsFrom<Bell>(type));
  EXPECT_TRUE(Encapsulation::InheritsFrom<Audible>(type));
  EXPECT_TRUE(Encapsulation::InheritsFrom<GenericDefinition<Keeper>>(type));
  EXPECT_FALSE(Encapsulation::InheritsFrom<Keeper<float>>(type));
  EXPECT_FALSE(Encapsulation::InheritsFrom<Bell>(typeOf<Audible>()));
}

}  // namespace
}  // namespace quav
