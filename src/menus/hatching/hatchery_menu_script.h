#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "ui/core/menu_structure_script.h"

namespace quav {

class BladeEntryCrafting;
class Label;
class Layout;
class Template;
class UIHatchery;

// The eggs of a hatchery. Who is ready hatches when it is tapped, the others can be hurried. The target is
// the view of the hatchery.
class HatcheryMenuScript final : public MenuStructureScript {
 public:
  static void describe(TypeBuilder<HatcheryMenuScript>& type);
  void Init() override;
  void OnFrame() override;

  std::map<std::int32_t, Ref<BladeEntryCrafting>> entries;  // by the egg's index in the queue

 private:
  void PopulateEggs();
  void OnEntryClicked(std::int32_t index);
  std::int64_t remainingSeconds(std::int32_t index) const;
  UIHatchery& hatchery() const;

  std::shared_ptr<Template> entryTemplate_;
  Ref<Layout> grid_;
  Ref<Label> noEggLabel_;
};

}  // namespace quav
