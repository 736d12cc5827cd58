#include "foundation/input/input_manager.h"

#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/event_camera.h"
#include "foundation/foundation_test.h"

namespace quav {
namespace {

using Kind = InputEvent::Kind;

class InputManagerTest : public FoundationTest {
 public:
  InputManagerTest() { InputManager::Initialize(); }
  void touch(int finger, Kind kind, Vec2 position) {
    engine->input().happen({.kind = kind, .position = position, .finger = finger});
  }
  void frame() { frames(1, 0.5); }
};

TEST_F(InputManagerTest, FollowsAFingerFromPressToRelease) {
  touch(0, Kind::press, {10, 20});
  frame();
  EXPECT_TRUE(InputManager::IsTouchDown(0));
  EXPECT_TRUE(InputManager::IsNewTouchDown(0));
  EXPECT_EQ(InputManager::GetTouchDown(0), Vec2(10, 20));

  touch(0, Kind::move, {15, 20});
  frame();
  touch(0, Kind::move, {15, 40});
  frame();
  EXPECT_FALSE(InputManager::IsNewTouchDown(0));
  EXPECT_EQ(InputManager::GetTouchDown(0), Vec2(15, 40));
  EXPECT_EQ(InputManager::GetTouchDownStart(0), Vec2(10, 20));
  EXPECT_EQ(InputManager::GetTouchDragDelta(0), Vec2(0, 20));
  EXPECT_EQ(InputManager::GetTouchDragTotal(0), Vec2(5, 20));
  EXPECT_EQ(InputManager::GetTouchDownTime(0), 1);

  touch(0, Kind::release, {16, 40});
  frame();
  EXPECT_FALSE(InputManager::IsTouchDown(0));
  EXPECT_TRUE(InputManager::IsNewTouchUp(0));
  EXPECT_EQ(InputManager::GetTouchUp(0), Vec2(16, 40));
  EXPECT_EQ(InputManager::GetTouchUpTime(0), 1.5f);
  frame();
  EXPECT_FALSE(InputManager::IsNewTouchUp(0));
  EXPECT_EQ(InputManager::GetTouchUp(0), Vec2(16, 40));
}

TEST_F(InputManagerTest, FingersKeepTheirOwnPlaces) {
  touch(0, Kind::press, {1, 1});
  touch(1, Kind::press, {2, 2});
  touch(12, Kind::press, {3, 3});
  touch(2, Kind::press, {4, 4});  // hidden behind one whose number is too high
  frame();
  touch(0, Kind::release, {1, 1});
  touch(1, Kind::move, {9, 9});
  frame();
  EXPECT_FALSE(InputManager::IsTouchDown(0));
  EXPECT_EQ(InputManager::GetTouchDown(1), Vec2(9, 9));
  for (const int finger : {-1, 2, 10, 12}) {
    EXPECT_FALSE(InputManager::IsTouchDown(finger)) << finger;
    EXPECT_EQ(InputManager::GetTouchDown(finger), Vec2(0)) << finger;
  }
}

TEST_F(InputManagerTest, SwitchedOffItForgetsWhatIsDown) {
  touch(0, Kind::press, {1, 1});
  frame();
  InputManager::setEnabled(true);
  EXPECT_TRUE(InputManager::IsTouchDown(0));
  InputManager::setEnabled(false);
  frame();
  InputManager::setEnabled(true);
  EXPECT_FALSE(InputManager::IsTouchDown(0));
  touch(0, Kind::release, {1, 1});
  frame();
  EXPECT_FALSE(InputManager::IsNewTouchUp(0));
}

TEST_F(InputManagerTest, WidgetsAreSwitchedOffAndOnTogether) {
  auto& on = engine->scene().create("on").add<EventCamera>();
  auto& off = engine->scene().create("off").add<EventCamera>();
  auto& gone = engine->scene().create("gone").add<EventCamera>();
  off.setEnabled(false);
  InputManager::DisableAll();
  InputManager::DisableAll();
  EXPECT_FALSE(on.enabled() || off.enabled());
  gone.object().destroyNow();
  InputManager::EnableAll();
  EXPECT_TRUE(on.enabled());
  EXPECT_FALSE(off.enabled());
}

}  // namespace
}  // namespace quav
