#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "model/player/inventory_entity.h"
#include "model/ports/port.h"

namespace quav {

class ContextStatic;
enum class HudFeature;
class SceneObject;
class UIGameEntity;

// What the island shows around itself: the context bar, what the player has, and the icons and bars over
// single views. Without them the island works all the same.
class IslandDisplay : public Port<IslandDisplay> {
 public:
  // --- the context bar
  // For a view, or for none.
  virtual void QueueContext(SceneObject* /*source*/, UIGameEntity* /*view*/,
                            const std::shared_ptr<ContextStatic>&) {}
  virtual const ContextStatic* activeContext() const { return nullptr; }
  virtual void ShowDefault() {}  // what the island itself offers
  virtual void Show() {}
  virtual void Hide() {}
  virtual void Enable() {}
  virtual void Disable() {}  // hidden until it is enabled again
  virtual void SetButtonEnabled(std::string_view /*name*/, bool /*enabled*/) {}

  // --- what the player has
  // Flies from where it was gained; several gains follow one another, those of one kind together.
  struct Gain {
    InventoryEntityList items;
    SceneObject* source = nullptr;
    bool isSilent = false;
  };
  virtual void ItemsGained(const std::vector<Gain>&) {}
  virtual void ItemRemoved(const InventoryEntityList&) {}
  virtual void SetCurrencies() {}  // as the player has them now
  virtual void SetXpImmediate() {}
  virtual void TweenXp() {}

  // --- the buttons at the side
  virtual void ShowFeature(HudFeature /*feature*/, bool /*visible*/) {}

  // --- modes
  virtual void ToggleButtons(bool /*enabled*/) {}  // all but those of the context bar
  virtual void showIsland(bool /*ofAFriend*/) {}
  virtual void showStoring(bool /*active*/) {}  // while the player chooses who goes to the hotel
  virtual bool ViewModeEnabled() const { return false; }
  virtual bool TeleportingMonster() const { return false; }
  virtual bool isTeaching() const { return false; }  // a tutorial is on the screen
  virtual bool LaunchTutorial() { return false; }    // the next one, if any is left
  Event<> HudButtonPressed;

  // --- one icon and one progress bar for each view; they go with it
  virtual SceneObject* CreateProgressBar(UIGameEntity& /*view*/, Vec2 /*offset*/, SceneObject& /*root*/,
                                         UIGameEntity& /*target*/) {
    return nullptr;
  }
  virtual void RegisterNotificationIcon(UIGameEntity&, SceneObject& /*icon*/) {}
  virtual void setOrderOfAttached(const UIGameEntity&, int /*order*/) {}  // that of the view itself
  virtual void fadeProgressBar(const UIGameEntity&, bool /*visible*/) {}
  virtual void removeProgressBar(const UIGameEntity&) {}
  virtual void removeNotificationIcon(const UIGameEntity&) {}
  virtual void ClearAttachedEntities() {}
  virtual void DisplayUnlockTooltip(UIGameEntity&, SceneObject& /*parent*/) {
  }  // from which level on it works
};

}  // namespace quav
