#pragma once

#include <vector>

#include "foundation/content/obj_load_request.h"
#include "island/entities/ui_game_entity.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class AudioClip;
class ItemResultSlot;
class Structure;
class XPTable;

// How a structure looks from some level of its own on.
struct LevelAnimation {
  static void describe(TypeBuilder<LevelAnimation>& type);

  std::int32_t level = 1;
  std::string animations;  // the folder in which they lie
};

// The view of a building. It shows whether it works and how far it is, and what it has finished, which a tap
// hands to the player. All of that is read anew from the structure's queue each time that the view ticks.
//
// Its animations "idle", "working" and "done" lie beside its icon, unless it has others for its level. Their
// points "controlpoint_itemspawn_0" and so on are the places for what is finished.
class UIStructure : public UIGameEntity {
 public:
  static void describe(TypeBuilder<UIStructure>& type);

  EntityType Type() const override { return EntityType::STRUCTURE; }
  const std::vector<Ref<ItemResultSlot>>& resultSlots() const { return resultSlots_; }
  Event<UIStructure&, const EntityStatic&> OnCraftingComplete;  // the latest, if it is several at once

  // Dusky and under a lock, until the player's level opens it; see `HighlightOnUnlock`.
  void showLocked(bool locked);
  bool looksLocked() const { return looksLocked_; }

  // --- what comes out of its queue, by index
  const Structure* structure() const;
  const EntityStatic* queued(std::int32_t index) const;    // none when that is no longer known
  const EntityStatic* finished(std::int32_t index) const;  // none while it is worked on

  // --- collecting
  void Select() override;            // the first thing that is finished, or the structure when there is none
  bool DontCollectOnSelect = false;  // a tap always means the structure
  void PushCraftMenu();              // selects it and opens its menu
  // Things fly to the HUD; who needs a place on the island comes into the player's hand. A refusal is told.
  virtual void CollectQueueIndex(std::int32_t index);
  Event<UIStructure&, const InventoryEntityList&> OnCraftCollect;

  std::shared_ptr<ContextStatic> SelectedContext() const override;  // another one while it is in use
  // The menu and the icon that the template names. A structure that has no more than these needs no class.
  void DisplayMenu() override;
  void CreateNotificationObject() override;

  // --- speeding up
  void ConfirmSpeedUp() override;               // all that is in the queue, where items run side by side
  void ShowSpeedUpAtIndex(std::int32_t index);  // one of them; nothing happens when it is done
  void OnSpeedUpConfirmation() override;
  bool DeselectOnUpgradeComplete = false;  // as soon as the player has hurried it

  // --- upgrading: by a recipe of its own, or by an order
  // With its best offer; none when it cannot grow, or is about to.
  std::shared_ptr<ServerCommand> UpgradeCommand() const;
  bool isGrowing() const;  // an upgrade is being built
  std::string CreateUpgradeDescription() const;
  virtual std::string GetUpgradeStat() const;  // what the next level changes, such as "10% -> 15%"
  virtual void OnUpgrade();                    // celebrates it
  void FocusOnStructure() const;               // takes the camera there

  void Init(const EntityStatic& entry) override;
  void setInstanceItem(WorldEntityPtr item) override;
  void Tick() override;
  void Poll() override;
  void SetAnimSortingLayer(SortingLayer layer) override;
  void UpdateAnimSortOrder() override;
  void UpdateAnimFlip() override;

 protected:
  bool isLocked() const;                                // for players of this level
  virtual void DisplayUnlockTooltip();                  // tells from which one on it is not
  std::string levelChange(const XPTable* table) const;  // such as "4 -> 6"; empty without a table
  // What a result slot shows of it.
  virtual const EntityStatic* itemToShow(std::int32_t index) const { return finished(index); }
  virtual bool resultsGlow() const { return true; }  // when they appear
  std::string animationPath(std::string_view animation) const;
  void play(std::string_view animation);
  bool isWorking() const;
  virtual bool isInUse() const;  // until all is collected
  virtual std::string_view restingAnimation() const { return "idle"; }
  virtual bool showsProgressBar() const { return true; }
  virtual bool keepsProgressBar() const { return false; }  // to be seen while its own menu is open
  virtual bool soundsWhenDone() const { return true; }
  virtual void UpdateActiveAnimation();  // the one that fits its queue and its level
  virtual void UpdateCraftingProgress();
  virtual void UpdateResultSlotContent();
  void collected(std::int32_t index, const InventoryEntityList& items);  // the queue has let go of it
  virtual void CollectRewardsAtIndex(std::int32_t index);                // it may be collected
  void OnAnimChange(AnimRenderer2D& renderer, const std::shared_ptr<AnimData2D>& before,
                    const std::shared_ptr<AnimData2D>& now) override;

 private:
  void tellFinished();
  void showProgressBar(bool visible);
  void arrangeAttached();
  Routine<> letPlace(const EntityStatic& entry, std::int32_t index);
  Routine<> placeOrStore(const EntityStatic& decoration, std::int32_t index);

  ObjLoadRequestManager<AnimData2D> animations_;
  std::string animation_;  // the one that was asked for last
  std::vector<Ref<ItemResultSlot>> resultSlots_;
  bool looksLocked_ = false;
  std::int32_t complete_ = 0;  // things that were done when it last looked

  // --- from the template
  std::string menu_;  // that a tap opens
  std::vector<LevelAnimation> levelAnimations_;
  std::shared_ptr<Template> resultSlotTemplate_, craftingCompleteNotificationTemplate_,
      lockedNotificationTemplate_;
  std::shared_ptr<Template> upgradeParticlesTemplate_;
  std::shared_ptr<AudioClip> upgradeComplete_;
  std::string upgradeRefId_;  // the key of what an upgrade changes
};

}  // namespace quav
