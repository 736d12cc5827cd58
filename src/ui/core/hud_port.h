#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "model/player/entities/inventory_entity.h"
#include "model/ports/port.h"

namespace quav {

class ContextStatic;
class EntityStatic;
class SceneObject;
class UIGameEntity;

// The buttons at the side, each of which leads to something that waits for the player.
enum class HudFeature { goals, teleporter, wonderMine, wishingWell, deconstructor, rift };
constexpr auto enumNames(HudFeature) {
  return std::array{"goals", "teleporter", "wonderMine", "wishingWell", "deconstructor", "rift"};
}

// What the island shows around itself: the context bar, what the player has, and the icons and bars over
// single views. Without them the island works all the same.
class HudPort : public Port<HudPort> {
 public:
  // --- the context bar
  virtual void QueueContext(const std::shared_ptr<ContextStatic>&) {}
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
    bool showsQuantities = true;  // beside what flies; several gains always do
  };
  virtual void ItemsGained(const std::vector<Gain>&) {}
  virtual void ItemRemoved(const InventoryEntityList&) {}
  virtual void SetCurrencies() {}  // as the player has them now
  virtual void SetXpImmediate() {}
  virtual void TweenXp() {}
  Event<std::int32_t> PlayerLevelUp;  // the player has seen that there is a new level
  // To the store, where that money can be bought.
  virtual void ShowIAPStatic(const EntityStatic& /*currency*/) {}

  // --- the buttons at the side
  virtual void ShowFeature(HudFeature /*feature*/, bool /*visible*/) {}

  // --- modes
  virtual void ToggleButtons(bool /*enabled*/) {}  // all but those of the context bar
  virtual void setUsable(bool /*usable*/) {}       // the context bar, the buttons at the side and the store
  virtual void showIsland(bool /*ofAFriend*/) {}
  virtual void showStoring(bool /*active*/) {}          // while the player chooses who goes to the hotel
  virtual void SetViewModeEnabled(bool /*enabled*/) {}  // nothing but the island
  virtual bool ViewModeEnabled() const { return false; }
  Event<> HudButtonPressed;

  // --- what hangs over views
  virtual SceneObject* elementRoot() const { return nullptr; }  // below which it belongs; none without a HUD
  virtual SceneObject* makeItemInfo(SceneObject& /*parent*/) const { return nullptr; }
  // One icon and one progress bar for each view; they go with it.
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
  // From which level on it works.
  virtual void DisplayUnlockTooltip(UIGameEntity&, SceneObject& /*parent*/) {}
};

}  // namespace quav
