#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace quav {

class Layout;
class Template;

// The mark of a page, which grows while that is the one that is seen.
class PageIconScript final : public Component {
 public:
  static constexpr float SELECTED_OPACITY = 0.5f, DESELECTED_OPACTITY = 0.25f;

  static void describe(TypeBuilder<PageIconScript>& type) { type.base<Component>(); }
  void SetSelected(bool selected);
};

// Pages side by side, of which one is seen, and a mark for each of them that tells which. `ui/paged_list` is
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
