#pragma once

#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "tools/developer/developer_pages.h"
#include "tools/developer/scene_search.h"

namespace quav {

class Engine;
class Label;
class LongList;

// Lies over whatever scene runs: how fast that is, which pictures, materials and sounds it uses and where,
// and which classes its objects have. What is found can be switched off and on again. Its other pages are
// about the game; see developer_pages.h.
class DeveloperView final : public Component {
 public:
  static void describe(TypeBuilder<DeveloperView>& type);
  static void toggle(Engine& engine);

  void OnStarted() override;
  void OnFrame() override;

 private:
  void show(std::string page);  // a Subject, or one of the game's pages
  void search(std::string filter);
  void refresh() { search(filter_); }
  void list(std::vector<DeveloperRow> rows);
  std::vector<DeveloperRow> sets();
  void act(const DeveloperRow& row);
  std::string inspect(const Found& found);  // and its name
  void flip(const std::vector<Ref<SceneObject>>& objects);

  void close();
  void letTimePass();
  void writeTextures();
  void sendLog();
  void loadPreset(std::string name);
  void tell(const std::string& text);

  Ref<LongList> list_;
  Ref<Label> rate_, message_;
  std::string page_ = "pictures", filter_;
  std::vector<DeveloperRow> rows_;
  std::vector<Ref<SceneObject>> switchedOff_;
  int frames_ = 0;
  double time_ = 0;
};

}  // namespace quav
