#pragma once

#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Layout;
class Monster;
class Template;

// Who sleeps in the island's hotel. Pulling one out of the list puts it back onto the island. The target is
// the view of the hotel.
class HotelMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<HotelMenuScript>& type);
  void Init() override;

 private:
  void DisplayEntries(const std::vector<std::shared_ptr<Monster>>& monsters);

  std::shared_ptr<Template> entryTemplate_;
  Ref<Layout> grid_;                 // of entries
  Ref<SceneObject> reparentTarget_;  // of what is being dragged
  Ref<Label> emptyHotelLabel_;
  RoutineHandle leaving_;  // somebody comes into the player's hand
};

}  // namespace quav
