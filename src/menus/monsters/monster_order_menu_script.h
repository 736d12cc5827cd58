#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class AudioClip;
class DraggableUIElement;
class DraggableUIGroup;
class EntityStatic;
class InventoryEntity;
class InventoryPanelScript;
class Layout;
class Monster;
class MonsterLevelBar;
class OrderRequirementEntry;
class Quest;
class Template;
class TutorialSet;
class UIDropZone;
class UIFollowEntity;
class UIMonster;

// Floats over a monster of the core island, its target. It shows what the monster wishes for, or how long it
// thinks about that; the player drags the wished items onto the monster. In its other state the player feeds
// it whatever there is in the vault, or dresses it up.
class MonsterOrderMenuScript final : public MenuScript {
 public:
  enum class MenuState { Order, Feed };

  static void describe(TypeBuilder<MonsterOrderMenuScript>& type);
  void Init() override;
  void OnFrame() override;

  void ToggleMenuState();
  void CancelOrder();  // at once, and the menu closes

  Ref<UIDropZone> dropZone;  // over the monster, while something is dragged
  Ref<DraggableUIGroup> draggableGroup;

 private:
  UIMonster& view() const;
  const Monster* monster() const;  // none once another player is shown

  // --- the order
  std::int64_t OrderRemainingTime() const;  // milliseconds
  void SetOrder();
  void PopulateOrder();
  void PlayOrderAnimation();  // the bubble comes anew
  void addReward(const InventoryEntity& reward);
  void DisplayFavoriteElements();
  void ToggleFavorite();  // the player gives away their star, or takes it back
  void entryDropped(OrderRequirementEntry& entry);
  Routine<> CompleteOrder();

  // --- feeding
  void fillInventory();
  void give(const EntityStatic& item);
  void OnInventoryItemDropped(const EntityStatic& item, DraggableUIElement& picture);
  void chooseQuantity(const EntityStatic& item);
  void feed(const EntityStatic& item, int quantity);
  Routine<> UnlockSeasonalCostume(const EntityStatic& item);

  void showProgress();  // the monster may have grown
  void celebrate(const std::shared_ptr<AudioClip>& sound);
  void showContextButtons();

  MenuState menuState_ = MenuState::Order;
  std::shared_ptr<Quest> order_;
  bool isReady_ = false;            // the monster knows what it wants
  bool isFavorite_ = false;         // as it is shown
  std::int64_t cachedOrderXP_ = 0;  // that the order gives

  Ref<UIFollowEntity> orderRoot_;
  Ref<Layout> orderGrid_, rewardGrid_;
  Ref<Label> titleLabel_, countdownTimer_, orderMultiplier_, favoriteMultiplier_;
  Ref<SceneObject> favoriteElements_, wishes_, reparentTarget_;
  Ref<MonsterLevelBar> levelBar_;
  Ref<SceneObject> inventoryRoot_;
  Ref<InventoryPanelScript> inventory_;
  std::shared_ptr<Template> recipeEntryTemplate_, rewardEntryTemplate_, celebration_;
  std::shared_ptr<TutorialSet> favoriteTutorial_;
  std::shared_ptr<AudioClip> SoundMonsterLevelUp_, SoundMonsterOrderComplete_,
      SoundMonsterBonusOrderComplete_;
};

}  // namespace quav
