#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class IslandStatic;
class Layout;
class MapSatelliteEntry;
class ScrollView;
class Template;

// The map of all islands, side by side. A tap on one takes the player there.
class MapMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<MapMenuScript>& type);
  void Init() override;
  std::vector<MapSatelliteEntry*> entries() const;  // none before all are there

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }

 private:
  Routine<> Populate();

  std::shared_ptr<Template> satelliteEntryTemplate_;
  Ref<Layout> islandTable_;
  Ref<ScrollView> scrollView_;
  Ref<SceneObject> loadingSpinner_;
};

// By the level that its travellers need; the rest is by id.
std::pair<std::int32_t, std::int32_t> travelOrder(const IslandStatic* island);

}  // namespace quav
