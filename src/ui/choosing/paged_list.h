#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace quav {

class Layout;
class Template;

// Pages side by side, of which one is seen, and a dot for each of them that tells which. `ui/paged_list` is
// one.
class PagedList final : public Component {
 public:
  static void describe(TypeBuilder<PagedList>& type);

  SceneObject& add(const Template& page);
  void clear();

  void OnStarted() override;

 private:
  void tell(const SceneObject* centred);

  std::shared_ptr<Template> dot_;
  Ref<Layout> pages_, dots_;
};

}  // namespace quav
