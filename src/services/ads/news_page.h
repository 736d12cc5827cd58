#pragma once

#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class ScrollView;
class SpriteWidget;

// One of the news in full. It may lead to a web page, which opens in the browser.
class NewsPage final : public MenuScript {
 public:
  static void describe(TypeBuilder<NewsPage>& type);
  static void show(const std::string& placement, int id);

 private:
  void FollowLink();

  std::string link_;
  Ref<Label> headline_, newsText_, linkLabel_, address_;
  Ref<SpriteWidget> picture_;
  Ref<ScrollView> scrollView_;
  Ref<SceneObject> linkButton_;
};

}  // namespace quav
