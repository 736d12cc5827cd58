#include <fmt/format.h>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui_root.h"
#include "engine/ui/widget_collider.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/dragging/draggable_ui_group.h"
#include "ui/dragging/drop_targets.h"

namespace quav {
namespace {

// An interface of 1280 by 720 units and pixels, with the origin in its middle.
class DraggingTest : public testing::Test {
 public:
  DraggingTest() { root.add<UiRoot>(); }

  template <class T = DraggableUIElement>
  T& element(std::string name, Vec2 position) {
    SceneObject& object = engine.scene().create(std::move(name), &list);
    object.transform().setPosition(Vec3(position, 0));
    object.add<Widget>().setSize({100, 100});
    object.add<WidgetCollider>();
    T& made = object.add<T>();
    made.reparentTarget = hand;
    const auto say = [this, &made](const char* what) {
      return [this, &made, what](auto&&...) { story += fmt::format("{}:{} ", made.object().name(), what); };
    };
    made.ElementGrabbed.subscribe(&made, say("grab"));
    made.ElementDropped.subscribe(&made, say("drop"));
    made.ElementClicked.subscribe(&made, say("click"));
    made.ElementReturnedToOrigin.subscribe(&made, say("home"));
    return made;
  }
  void run(double seconds) {
    for (double time = 0; time < seconds; time += 0.05) engine.frame(0.05);
  }
  std::string play(std::string_view script, double seconds = 2) {
    story.clear();
    engine.input().play(InputScript::parse(script, "test"));
    run(seconds);
    return story;
  }
  static Vec2 place(const Component& one) { return Vec2(one.object().transform().worldPosition()); }

  Engine engine;
  SceneObject& root = engine.scene().create("Root");
  SceneObject& list = engine.scene().create("List", &root);
  SceneObject& hand = engine.scene().create("Hand", &root);
  std::string story;
};

TEST_F(DraggingTest, AnElementFollowsTheFingerAndGoesHome) {
  auto& monster = element("monster", {0, 0});
  SceneObject& zone = engine.scene().create("Zone", &root);
  zone.transform().setPosition({300, 100, 0});
  zone.add<Widget>().setSize({100, 100});
  zone.add<WidgetCollider>();
  bool wasOver = false;
  monster.ElementDropped.subscribe(&monster, [&](auto&) { wasOver = monster.IsOver(zone); });

  run(0.1);
  EXPECT_EQ(play("at 0 press 640 360\nat 0.1 move 700 380\nat 0.2 move 960 470", 0.5), "monster:grab ");
  EXPECT_EQ(monster.object().parent(), &hand);
  EXPECT_EQ(monster.object().layer(), layerNamed("Dragging"));
  EXPECT_NEAR(place(monster).x, 320, 1);
  EXPECT_NEAR(monster.object().transform().scale().x, 0.8f, 0.01f);
  EXPECT_EQ(play("at 0 release"), "monster:drop monster:home ");
  EXPECT_TRUE(wasOver);
  EXPECT_EQ(monster.object().parent(), &list);
  EXPECT_EQ(monster.object().layer(), list.layer());
  EXPECT_EQ(monster.object().transform().position(), Vec3(0));
  EXPECT_EQ(monster.object().transform().scale(), Vec3(1));

  EXPECT_EQ(play("at 0 press 640 360\nat 0.1 move 700 380\nat 0.2 move 960 470\nat 0.3 cancel"),
            "monster:grab monster:drop monster:home ");
  EXPECT_FALSE(wasOver) << "another window has got the focus";

  play("at 0 press 640 360\nat 0.1 move 640 400\nat 0.2 move 640 560", 0.5);
  EXPECT_NEAR(place(monster).y, 200, 1) << "straight up";
}

TEST_F(DraggingTest, ATapLiftsAndOnlyTheOwnerSendsHome) {
  auto& monster = element("monster", {0, 0});  // in its very first frame
  EXPECT_EQ(play("at 0 click 640 360"), "monster:grab monster:drop monster:click ");
  EXPECT_TRUE(monster.isLifted());
  monster.ReturnToOrigin(true);
  run(1);
  EXPECT_FALSE(monster.isLifted());
  monster.Locked = true;
  EXPECT_EQ(play("at 0 click 640 360"), "monster:click ");
}

TEST_F(DraggingTest, ATapBesideItMeansItWhileItIsThere) {
  std::string log;
  Log::onLog().subscribe(&engine, [&log](const LogRecord& record) { log += record.text; });
  auto& monster = element("monster", {0, 0});
  SceneObject& row = engine.scene().create("Row", &root);
  row.transform().setPosition({200, 0, 0});
  row.add<Widget>().setSize({100, 100});
  row.add<WidgetCollider>();
  row.add<DraggableRow>().picture = monster;
  EXPECT_EQ(play("at 0 click 840 360"), "monster:click ");
  monster.object().destroy();
  EXPECT_EQ(play("at 0 click 840 360"), "");
  EXPECT_EQ(log, "");
}

TEST_F(DraggingTest, TheFirstStepDecidesBetweenLiftingAndScrolling) {
  auto& monster = element<ScrollDraggableElement>("monster", {0, 0});
  monster.restrictRange = true;
  monster.validDragDirection = ScrollDraggableElement::Down;
  run(0.1);
  EXPECT_EQ(play("at 0 press 640 360\nat 0.1 move 670 310\nat 0.3 release"),
            "monster:grab monster:drop monster:home ");
  EXPECT_EQ(play("at 0 press 640 360\nat 0.1 move 690 330\nat 0.2 move 690 100\nat 0.3 release"),
            "monster:drop ")
      << "it scrolled until the finger left";
}

TEST_F(DraggingTest, AGameThatComesBackFindsEverythingAtHome) {
  auto& monster = element("monster", {0, 0});
  run(0.1);
  play("at 0 press 640 360\nat 0.1 move 900 360", 0.5);
  engine.scene().tellPaused(true);
  engine.scene().tellPaused(false);
  run(1);
  EXPECT_EQ(monster.object().parent(), &list);
}

TEST_F(DraggingTest, AGroupTrailsBehindTheOneThatIsGrabbed) {
  auto &first = element("first", {0, 0}), &second = element("second", {0, 200});
  auto& group = root.add<DraggableUIGroup>();
  group.AddMember(first);
  group.AddMember(second);  // in their very first frame
  play("at 0 press 640 360\nat 0.1 move 700 360\nat 0.2 move 890 360\nat 0.3 move 891 360", 1);
  EXPECT_NEAR(place(first).x, 251, 1);
  EXPECT_NEAR(place(second).x, 151, 2) << "a hundred units behind";
  EXPECT_NEAR(place(second).y, 0, 1);
  EXPECT_EQ(play("at 0 release"), "first:drop first:home second:home ");
  EXPECT_EQ(second.object().transform().position(), Vec3(0, 200, 0));
  EXPECT_EQ(root.find("Trail anchor"), nullptr);

  group.LockGroup();
  EXPECT_EQ(play("at 0 press 640 360\nat 0.1 move 700 360\nat 0.2 release"), "");
  group.UnlockGroup();

  // A menu that closes under the finger takes everything along.
  play("at 0 press 640 360\nat 0.1 move 700 360", 0.5);
  const Ref<SceneObject> picture = first.object(), other = second.object();
  group.destroy();
  list.destroy();
  play("at 0 release");
  EXPECT_FALSE(picture);
  EXPECT_FALSE(other);
}

}  // namespace
}  // namespace quav
