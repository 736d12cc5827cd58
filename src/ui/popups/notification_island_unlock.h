#pragma once

#include <array>

#include "base/ordered_map.h"
#include "ui/popups/notification_script.h"

namespace quav {

// The element that covers a locked part of the island.
enum class FogOwner { None, AirIsland, ColdIsland, EarthIsland, WaterIsland };
constexpr auto enumNames(FogOwner) {
  return std::array{"None", "AirIsland", "ColdIsland", "EarthIsland", "WaterIsland"};
}

// Says what unlocks a part of the island, before a picture of its element.
class NotificationIslandUnlock final : public NotificationScript {
 public:
  static void describe(TypeBuilder<NotificationIslandUnlock>& type);

  using NotificationScript::Init;
  void Init() override { ScaleToScreen(); }
  void SetBackground(FogOwner owner);  // closes when there is no picture for it

 private:
  OrderedMap<FogOwner, Ref<SceneObject>> lookup_;
};

}  // namespace quav
