#include "base/ref.h"

#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <unordered_map>

namespace quav {
namespace {

struct Animal : Tracked {
  int legs = 4;
};
struct Dog : Animal {};

TEST(Ref, TellsUnsetFromDestroyed) {
  const Ref<Animal> unset;
  std::optional<Animal> animal(std::in_place);
  const Ref<Animal> ref(*animal);
  EXPECT_TRUE(ref.isSet() && ref.alive());
  EXPECT_EQ(ref->legs, 4);

  animal.reset();
  EXPECT_TRUE(ref.isSet() && !ref.alive());
  EXPECT_EQ(ref.get(), nullptr);
  EXPECT_THROW(ref->legs = 3, NullAccessError);

  EXPECT_FALSE(unset.isSet() || unset.alive());
  EXPECT_THROW(unset->legs = 3, NullAccessError);
  EXPECT_NE(ref, unset);
}

TEST(Ref, NeverTakesALaterObjectForItsOwn) {
  std::optional<Animal> place(std::in_place);
  const Ref<Animal> first(*place);
  for (int i = 0; i < 100; ++i) {
    place.emplace();  // in the same memory
    EXPECT_FALSE(first.alive());
    EXPECT_NE(first, Ref<Animal>(*place));
  }
  const Animal copy = *place;
  EXPECT_NE(copy.liveness(), place->liveness()) << "a copy is an object of its own";
}

TEST(Ref, IsAKeyThatOutlivesItsObject) {
  std::optional<Dog> dog(std::in_place);
  Animal cat;
  const Ref<Dog> dogRef(*dog);
  std::unordered_map<Ref<Animal>, std::string> names{{dogRef, "dog"}, {cat, "cat"}};
  std::map<Ref<Animal>, std::string> sorted(names.begin(), names.end());
  dog.reset();
  for (int i = 0; i < 10; ++i) dog.emplace();
  EXPECT_EQ(names.at(dogRef), "dog");
  EXPECT_EQ(sorted.at(dogRef), "dog");
  EXPECT_EQ(sorted.at(cat), "cat");
  EXPECT_FALSE(names.contains(*dog));
}

}  // namespace
}  // namespace quav
