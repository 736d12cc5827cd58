#pragma once

#include "foundation/content/obj_load_request.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/grid.h"
#include "model/catalogue/entities/monster_data_island.h"

namespace quav {

class Monster;
class MonsterStatic;

// The view of a monster: it sings its part of the island's song and moves to it, or sleeps while it is muted.
// On the core island it grows with its level. A tap takes the coins that it has made.
//
// How it looks and sings is loaded for the island that is shown. What it wants, earns and is called stands in
// the player state, and is asked for there.
class UIMonster : public UIGameEntity, public CoinMaker {
 public:
  static void describe(TypeBuilder<UIMonster>& type);

  EntityType Type() const override { return EntityType::MONSTER; }
  const Monster* monster() const;  // none while the player does not own it yet
  const MonsterStatic& kind() const;

  // --- how it looks. Nothing of this is there before it has been loaded
  const std::shared_ptr<MonsterDataIsland>& MonsterIsland() const { return monsterIsland_; }
  std::shared_ptr<AnimData2D> GetDefaultAnim() const override;
  bool IsWearingCostume() const { return isWearingCostume_; }
  void SetCostume(bool wears);  // to be seen; nothing is kept
  void UpdateMonsterGrowth();   // after its level has changed

  // --- coins
  bool isCollectableHourly() const;  // worth a tap: an hour's coins at least
  std::int64_t TotalCollectableCoins() const override;
  void CollectCoin(bool silentCollect) override;

  // --- orders and food
  void ShowGiftMenu();              // to feed it, or to dress it up
  void ConfirmSpeedUp() override;   // of thinking about the next one
  void RequestNewOrder() override;  // in place of the one that it has; asks first

  void Init(const EntityStatic& entry) override;
  void setInstanceItem(WorldEntityPtr item) override;
  void InitOnGrid(GridObject& place) override;
  void Tick() override;
  void Select() override;
  std::shared_ptr<ContextStatic> SelectedContext() const override;
  bool isMuted() const override { return isNapping() || UIGameEntity::isMuted(); }
  void setMute(bool mute) override;
  // Asleep, whatever the player has chosen, for as long as somebody holds the answer.
  [[nodiscard]] std::shared_ptr<const void> takeNap();
  bool isNapping() const { return !nap_.expired(); }
  AnimRenderer2D* GetAnimRenderer() const override;
  void UpdateAnimScale() override;
  float GetLocalPosY() const override { return growth_ * UIGameEntity::GetLocalPosY(); }
  // An icon floats above the head; effects are in its middle.
  Vec3 NotificationOffset() const override { return Vec3(ProgressBarOffset(), 0); }
  SceneObject& WorldHUDRoot() override { return *displayObject_; }
  Vec3 NotificationLocalScale() const override { return Vec3(1 / growth_); }
  void CreateNotificationObject() override;
  void OnReplacedWithPlaceholder(SceneObject& placeholder) override;
  void OnPlaceholderDestroyed() override;
  void OnDestroyed() override;

 protected:
  void playTapSound() const override;

 private:
  void presentationLoaded(const ObjectRef<MonsterDataIsland>& reference,
                          const std::shared_ptr<MonsterDataIsland>& loaded);
  void chooseMoves();
  void refreshSleepAnimState();
  void refreshSong();
  Routine<> wakeUp();
  void hideBehindPlaceholder();
  const std::shared_ptr<Template>& fittingIcon() const;
  void collectAloud() { CollectCoin(false); }
  Routine<> requestNewOrder();

  ObjLoadRequestManager<MonsterDataIsland> presentation_;
  std::shared_ptr<MonsterDataIsland> monsterIsland_;
  MonsterDataIslandRefList monsterIslandRefList_;
  bool isWearingCostume_ = false;
  std::weak_ptr<const void> nap_;
  float growth_ = 1;
  std::shared_ptr<Template> icon_;  // the one that is shown

  // --- from the template
  Ref<SceneObject> displayObject_;  // it draws and sings
  float minGrowthScale_ = 1, maxGrowthScale_ = 1;
  int maxGrowthLevel_ = 1;
  std::shared_ptr<ContextStatic> satelliteContext_;  // away from the core island
  std::shared_ptr<Template> coinCollectIconTemplate_, orderReadyIconTemplate_, monsterBonusIconTemplate_;
};

}  // namespace quav
