#pragma once

#include "island/entities/ui_game_entity.h"

namespace quav {

class AudioClip;
struct HiddenObject;

// A crystal that lies on the island: a tap collects it. It goes with the crystal that it shows.
class UIHiddenObject : public UIGameEntity {
 public:
  static void describe(TypeBuilder<UIHiddenObject>& type);

  // From whoever makes the view.
  std::weak_ptr<HiddenObject> HiddenObjInstance;

  void OnStarted() override;  // it ticks with nobody, and is there at once
  void OnFrame() override;
  void Tick() override {}
  bool CanSelect() const override { return false; }
  void UpdateAnimSortOrder() override;
  float GetLocalPosY() const override { return object().transform().position().y; }

 private:
  bool isUnder(Vec2 point) const;
  bool CollectCrystal();
  void burst();
  Routine<> loadAnimation();

  std::shared_ptr<Template> collectionParticleTemplate_;
  std::shared_ptr<AudioClip> SoundCollect_;
};

}  // namespace quav
