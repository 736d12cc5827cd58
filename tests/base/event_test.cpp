#include "base/event.h"

#include <gtest/gtest.h>

#include <optional>

namespace quav {
namespace {

std::string heard;

struct Listener : Tracked {
  explicit Listener(std::string name) : name(std::move(name)) {}
  void hear(int number) { heard += name + std::to_string(number) + " "; }
  void other(int) { heard += name + "! "; }
  std::string name;
};

void hearFreely(int) { heard += "free "; }

class EventTest : public testing::Test {
 protected:
  EventTest() { heard.clear(); }
  std::string raise(int number) {
    heard.clear();
    event(number);
    return heard;
  }
  Event<int> event;
  Listener a{"a"}, b{"b"};
};

TEST_F(EventTest, CallsInTheOrderOfSubscription) {
  EXPECT_FALSE(event.hasListeners());
  EXPECT_EQ(raise(0), "");
  event.subscribe(&b, &Listener::hear);
  event.subscribe(&a, &Listener::hear);
  event.subscribe(&hearFreely);
  event.subscribe(&a, [](int number) { heard += "call" + std::to_string(number); });
  EXPECT_TRUE(event.hasListeners());
  EXPECT_EQ(raise(1), "b1 a1 free call1");
}

TEST_F(EventTest, RemovingTakesOutTheLastOfEqualOnes) {
  event.subscribe(&a, &Listener::hear);
  event.subscribe(&b, &Listener::hear);
  event.subscribe(&a, &Listener::hear);
  event.subscribe(&a, &Listener::other);
  EXPECT_EQ(raise(1), "a1 b1 a1 a! ");
  event.unsubscribe(&a, &Listener::hear);
  EXPECT_EQ(raise(2), "a2 b2 a! ");
  event.unsubscribe(&a, &Listener::hear);
  event.unsubscribe(&a, &Listener::hear);
  event.unsubscribe(&hearFreely);
  EXPECT_EQ(raise(3), "b3 a! ");
  event.unsubscribeAll(&b);
  EXPECT_EQ(raise(4), "a! ");
  event.clear();
  EXPECT_FALSE(event.hasListeners());
}

TEST_F(EventTest, ChangesWhileRaisedCountFromTheNextRaise) {
  event.subscribe(&a, [&](int number) {
    heard += "first ";
    if (number != 1) return;
    event.unsubscribe(&b, &Listener::hear);
    event.subscribe(&hearFreely);
    event(2);
    heard += "| ";
  });
  event.subscribe(&b, &Listener::hear);
  EXPECT_EQ(raise(1), "first first free | b1 ");
  EXPECT_EQ(raise(3), "first free ");
}

TEST_F(EventTest, SubscriptionsEndWithEitherParty) {
  std::optional<Listener> listener(std::in_place, "x");
  event.subscribe(&a, [&](int) { listener.reset(); });
  event.subscribe(&*listener, &Listener::hear);
  EXPECT_EQ(raise(1), "") << "it died earlier in this very raise";
  EXPECT_TRUE(event.hasListeners());
  event.unsubscribeAll(&a);
  EXPECT_FALSE(event.hasListeners());

  std::optional<Event<int>> shortLived(std::in_place);
  shortLived->subscribe(&a, [&](int) { shortLived.reset(); });
  shortLived->subscribe(&b, &Listener::hear);
  heard.clear();
  (*shortLived)(5);
  EXPECT_EQ(heard, "b5 ") << "a raise that has begun goes through";
}

}  // namespace
}  // namespace quav
