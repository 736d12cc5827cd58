#pragma once

#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Button;
class IslandStatic;
class Label;
class Monster;
class SpriteWidget;

// An island to which the teleporter leads, and how many monsters are grown enough for it.
class TeleportIslandEntry final : public Component {
 public:
  static void describe(TypeBuilder<TeleportIslandEntry>& type);

  void Init(const IslandStatic& shown, std::vector<std::shared_ptr<Monster>> candidates);
  void SetSelected(bool selected);
  void DisplayIslandInfo();  // instead of the menu, for as long as the player reads

  void Pressed() { EntrySelected(*this); }
  Event<TeleportIslandEntry&> EntrySelected;

  const IslandStatic* island = nullptr;
  std::vector<std::shared_ptr<Monster>> monsters;
  Ref<Button> satelliteButton;  // tells about the island

 private:
  Ref<SpriteWidget> islandSprite_;
  Ref<Label> islandName_, notificationLabel_, levelLabel_, islandMonsterNumber_;
  Ref<SceneObject> selection_;
};

}  // namespace quav
