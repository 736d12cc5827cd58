/*
 * Pins down the order in which the parts of one frame run, by letting each add a word to a shared
 * text. The diary's own methods, a routine, a tween, the animator and a posted function all write
 * to it, and the test compares the whole after a single frame.
 */
#include <thread>

#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/tween/tweens.h"
#include "engine/ui/event_camera.h"
#include "engine/ui/pointer_listener.h"

namespace quav {
namespace {

std::string story;  // what happened, in order

struct Diary : Component, PointerListener {
  static void describe(TypeBuilder<Diary>& type) {
    type.base<Component>();
    type.operation("Animated", &Diary::animated);
  }
  void animated() { story += "animator "; }

  void OnPressed(const PointerEvent&) override { story += "press "; }
  void OnStarted() override { story += "started "; }
  void OnFrame() override {
    story += "frame ";
    object().destroy();  // which takes effect last
  }
  void OnLateFrame() override { story += "late "; }
  void OnBeforeDraw(Camera&) override { story += "beforeDraw "; }
  void OnDraw(RenderQueue&) override { story += "draw "; }
  void OnDestroyed() override { story += "destroyed"; }
};

Routine<> tellOfRoutines() {
  // Puts the first word off to the frame under test; starting the routine writes nothing.
  co_await nextFrame();
  story += "routine ";
  co_await endOfFrame();
  story += "endOfFrame ";
}

TEST(FrameTest, HasItsOrder) {
  Engine engine{{.display = EngineOptions::Display::offscreen, .size = {64, 64}}};
  Camera& camera = engine.scene().create("camera").add<Camera>();
  // Looks from 10 away at a box of size 5 around the origin, so the press at {32, 32}, the middle
  // of the 64 by 64 picture, hits the diary.
  camera.object().transform().setPosition({0, 0, 10});
  camera.object().add<EventCamera>();

  SceneObject& object = engine.scene().create("diary");
  object.add<BoxCollider>().setSize(Vec3(5));
  Table state, states, data;
  state["calls"] = List{Value(List{0, "Animated"})};
  states["Only"] = std::move(state);
  data["states"] = std::move(states);
  object.add<Animator>().setController(std::make_shared<AnimatorController>("only", Value(std::move(data))));
  // Runs before the diary is added, so it is the next frame that meets it for the first time.
  engine.frame(0.1);

  Diary& diary = object.add<Diary>();
  diary.startRoutine(tellOfRoutines());
  engine.tweens().between(diary, 0.0f, 1.0f, [](float) { story += "tween "; }, {});
  engine.input().happen({.kind = InputEvent::Kind::press, .position = Vec2(32, 32)});
  // Joined at once, so the function is surely waiting when the frame begins.
  std::thread([&] { engine.post([] { story += "posted "; }); }).join();
  story.clear();
  engine.frame(0.1);
  EXPECT_EQ(story,
            "posted press started frame routine tween animator late beforeDraw draw endOfFrame destroyed");
}

}  // namespace
}  // namespace quav
