#pragma once

#include <memory>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class BulletinList;
class Layout;
class ScrollView;
class Template;
class Toggle;

// The bulletin board: news, and links to other places. The target is the view of the board, if the menu was
// opened there.
class BulletinMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<BulletinMenuScript>& type);
  void Init() override;

 protected:
  void Pop() override;

 private:
  Routine<> fetchNews();
  void populateList();
  Routine<> DisplayNewsList(BulletinList& list);
  void ResetNotification();  // which tab has something unread

  RoutineHandle populateRoutine_;
  std::shared_ptr<Template> listEntryTemplate_;
  Ref<Toggle> newsTab_, socialTab_;
  Ref<SceneObject> newsNotification_, socialNotification_;
  Ref<SceneObject> loadingSpinner_;
  Ref<ScrollView> scrollView_;
  Ref<Layout> grid_;
  Ref<Label> emptyLabel_;
};

}  // namespace quav
