#pragma once

#include <memory>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Button;
class IslandStatic;
class Label;
class Sprite;
class SpriteWidget;

// An island on the map: its picture, how many of its monsters the player has, and whether its rift is open.
class MapSatelliteEntry : public Component {
 public:
  static void describe(TypeBuilder<MapSatelliteEntry>& type);

  virtual void Init(const IslandStatic& shown, const std::shared_ptr<Sprite>& picture);
  // Otherwise the player cannot go there, and may be told why.
  void SetEnabled(bool enabled, bool allowUnavailable = true);

  void Travel() { startRoutine(travel()); }
  void DisplayIslandInfo();  // the help comes back to the map

  const IslandStatic* island = nullptr;

  void OnFrame() override { UpdateRiftIndicator(); }

 protected:
  virtual void UpdateRiftIndicator();

  Ref<Label> monsterLevelLabel_;

 private:
  Routine<> travel();

  Ref<SpriteWidget> islandSprite_;
  Ref<Button> islandButton_;
  Ref<Label> islandNameLabel_, monstersTeleportedLabel_, unavailableLabel_, riftRemainingTime_;
  Ref<SceneObject> riftSticker_, riftNotification_, here_;
};

// The island of the stars, from which the player also gets to their chart.
class ZodiacSatelliteEntry final : public MapSatelliteEntry {
 public:
  static void describe(TypeBuilder<ZodiacSatelliteEntry>& type);

  void Init(const IslandStatic& shown, const std::shared_ptr<Sprite>& picture) override;
  void Gaze();

 protected:
  void UpdateRiftIndicator() override {}

 private:
  Ref<Button> gazeButton_;
  Ref<SceneObject> zodiacDetails_, zodiacDiceSwirl_;
  Ref<Label> zodiacDiceLabel_;
};

}  // namespace quav
