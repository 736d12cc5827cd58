#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "tools/developer/scene_search.h"

namespace quav {

class Engine;
class Label;
class LongList;

// Lies over whatever scene runs: how fast that is, which pictures, materials and sounds it uses and where,
// and which classes its objects have. What is found can be switched off and on again. In the game it also
// lists the offers, and lets time pass.
class DeveloperView final : public Component {
 public:
  static void describe(TypeBuilder<DeveloperView>& type);
  static void toggle(Engine& engine);

  void OnStarted() override;
  void OnFrame() override;

 private:
  struct Row {
    std::string text;
    std::function<void()> clicked;
  };

  void show(std::string page);  // a Subject, or "offers"
  void search(std::string filter);
  void refresh() { search(filter_); }
  void list(std::vector<Row> rows);
  void inspect(const Found& found);
  void flip(const std::vector<Ref<SceneObject>>& objects);
  std::vector<Row> offers() const;

  void letTimePass();
  void writeTextures();
  void sendLog();
  void loadPreset(std::string name);
  void tell(const std::string& text);

  Ref<LongList> list_;
  Ref<Label> rate_, message_;
  std::string page_, filter_;
  std::vector<Row> rows_;
  std::vector<Ref<SceneObject>> switchedOff_;
  int frames_ = 0;
  double time_ = 0;
};

}  // namespace quav
