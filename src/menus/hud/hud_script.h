#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "foundation/content/object_ref.h"
#include "island/overlay/world_overlay.h"
#include "model/player/entities/inventory_entity.h"
#include "ui/core/hud_port.h"

namespace quav {

class Button;
class CollectedItem;
class ContextBarScript;
class CounterLabel;
class CurrencySaleBanner;
class EntityStatic;
class HUDSaleSticker;
class Layout;
class LevelDisplay;
class SelectionContextStatic;
class Template;
class UIViewModeHelper;
class VaultStatusScript;
class ViewModeButton;

// What the player has gained at one place.
struct ItemGain {
  InventoryEntityList items;
  Ref<SceneObject> source;
};

// What stays on the screen over an island: coins, diamonds and level, the buttons at the side, the context
// bar. Its parts stand in files of their own: `hud_gains.cpp` has the counters and what flies into them,
// `hud_features.cpp` the buttons at the side, `hud_store.cpp` the ways into the store, `hud_modes.cpp` what
// is hidden when.
class HUDScript : public Component {
 public:
  static void describe(TypeBuilder<HUDScript>& type);

  // --- its parts
  Ref<ContextBarScript> contextbar_;
  Ref<LevelDisplay> level;
  Ref<SceneObject> UIWorldElementRoot;  // below the rest, for what menus and views hang over the island
  WorldOverlay overlay;
  std::shared_ptr<Template> progressBarTemplate, entityStaticInfoWidgetTemplate, unlockLevelTooltipTemplate;

  // --- counters, which run to the number
  void SetCoins(std::int64_t value);
  void SetDiamonds(std::int64_t value);
  void RefreshHUD();                  // both, as the player has them
  void SyncXPAndCurrencies();         // and the level at once
  void ResetHud();                    // all to nothing
  void TweenXp();                     // to the level and experience that the player has now
  Event<std::int32_t> PlayerLevelUp;  // the player has seen that there is a new level

  // --- what the player gains and spends; it is in the player's hands already
  // Each item flies from its source to where it is counted, or to the target. Without a source it only
  // counts. Gives what flies, none for an item that does not.
  std::vector<SceneObject*> ItemGained(SceneObject* source, const InventoryEntityList& items,
                                       bool displayQuantity = true, SceneObject* alternateRoot = nullptr,
                                       SceneObject* target = nullptr, bool silentCollect = false);
  // From several places: all of one kind together, one kind after another.
  void ItemsGained(std::vector<ItemGain> gains);
  void ItemRemoved(const InventoryEntityList& items);
  Event<const InventoryEntityList&> ItemQuantityModified;  // by so much
  // Where something on the island is: its monster has got what it wished for, or a costume.
  void TriggerFavoriteParticles(const SceneObject& source);
  void TriggerCostumeParticles(const SceneObject& source, const EntityStatic& costume);

  // --- the buttons at the side
  void ShowFeature(HudFeature feature, bool visible);
  SceneObject& featureButton(HudFeature feature) const;
  void FocusOn(HudFeature feature);  // takes the camera to its structure
  void SetLeftMenuButtonsClickable(bool clickable);
  void ToggleButtons(bool usable);  // all but those of the context bar
  Event<> HudButtonPressed;         // which ends the selection

  // --- the store
  void ShowCoinIAP();
  void ShowDiamondIAP();
  // Children are told first that it costs money. A link from outside may name a product.
  void ShowStoreFor(const EntityStatic& currency, const std::string& linkedIAP = "");
  void ShowIAPStatic(const EntityStatic& currency, const std::string& linkedIAP = "");
  void SetIAPEnabled(bool enabled);

  // --- modes
  void SetViewModeEnabled(bool enabled, bool questTrigger);
  bool ViewModeEnabled() const;
  void ShowViewModeButton(bool visible);
  using Objects = std::vector<Ref<SceneObject>>;
  void SetHUDComponentsEnabled(bool enabled, const Objects& components);
  Event<bool> ViewModeStatusChanged;  // whether something was hidden
  Objects viewModeTogglable, friendHUDTogglable, currencyToggleable, zodiacHUDTogglable, storageModeTogglable;

  // While the player is taught, nothing at the side and above answers, but for what is allowed.
  void setTeaching(bool isTeaching, std::optional<HudFeature> allowed = {});

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;
  void OnFrame() override;

 private:
  Routine<> sprinkle(std::shared_ptr<Template> particles, Vec3 place, SpriteRef picture);
  SceneObject* gain(SceneObject* source, const InventoryEntityPtr& item, bool displayQuantity,
                    SceneObject* root, SceneObject* target, bool isSilent);
  void sync(const InventoryEntity& currency);  // other counters may still wait for what flies
  CollectedItem& fly(SceneObject& source, SceneObject& target, const InventoryEntity& item,
                     bool displayQuantity, SceneObject* root, const Template* trail);
  Routine<> playGains(std::vector<ItemGain> gains);

  void islandLoaded();

  std::shared_ptr<HudPort> display_;
  bool isTeaching_ = false;
  std::optional<HudFeature> taughtFeature_;

  bool repositionMenu_ = true;

  Ref<CounterLabel> coinsLabel_, diamondLabel_;
  Ref<VaultStatusScript> vaultStatus_;
  Ref<ViewModeButton> viewModeButton_;
  Ref<UIViewModeHelper> sideBar_;  // makes room for menus
  Ref<Layout> leftMenuBar_;
  Ref<SceneObject> collectedItemRoot_;
  std::vector<Ref<Button>> purchaseButtons_;
  std::shared_ptr<SelectionContextStatic> viewSelectionContext_;
  Ref<HUDSaleSticker> saleSticker_;
  std::vector<Ref<CurrencySaleBanner>> saleBanners_;
  std::shared_ptr<Template> collectedItemTemplate_, coinTrailParticles_, diamondTrailParticles_,
      favoriteParticles_, costumeParticles_;
};

}  // namespace quav
