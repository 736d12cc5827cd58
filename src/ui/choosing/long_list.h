#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/ui/layout/table_layout.h"

namespace quav {

class ScrollView;
class Template;

// A list of any length in a scroll view. Only the rows that can be seen exist: whichever scrolls out of sight
// is filled again with what comes into it, so that ten thousand cost no more than ten.
//
//   list_->show(friends.size(), [this](SceneObject& row, int index) {
//     row.require<FriendRow>().Init(friends_[index]);
//   });
//
// `ui/long_list` is a `ui/scroll_list` that has it.
class LongList final : public TableLayout {
 public:
  static void describe(TypeBuilder<LongList>& type);

  using Fill = std::function<void(SceneObject& row, int index)>;
  void show(int count, Fill fill);  // from its top
  void refill();                    // what is seen, where it stands
  void scrollTo(int index);         // into the middle, as far as that goes
  // The rows seen now come one after another from over there. What moves is the "Body" of each.
  void flyIn(Vec3 from, double secondsBetween);

  SceneObject* row(int index) const;       // none while it cannot be seen
  std::vector<SceneObject*> rows() const;  // that exist, from the top

  void OnLateFrame() override;

 protected:
  std::vector<Vec2> places(const Children& children) const override;

 private:
  struct Row {
    Ref<SceneObject> object;
    int index;
  };

  void update();
  Row& free();  // one that nobody sees
  Vec2 place(int index) const { return {0, -(static_cast<float>(index) + 0.5f) * rowHeight_}; }
  ScrollView* view() const;

  std::shared_ptr<Template> row_;
  float rowHeight_ = 100;  // with the gap to the next

  int count_ = 0;
  Fill fill_;
  std::vector<Row> rows_;
  int first_ = 0, last_ = -1;  // that exist
};

}  // namespace quav
