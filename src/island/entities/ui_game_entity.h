#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/routine.h"
#include "island/entities/entity_stats.h"
#include "media/anim2d/anim_renderer_2d.h"
#include "model/catalogue/entities/entity_type.h"
#include "model/player/entities/world_entity.h"
#include "model/player/server_time.h"
#include "ui/core/android_input_router.h"

namespace quav {

class ContextStatic;
class EntityStatic;
class Grid;
class GridObject;
class MenuScript;
class ServerCommand;
class Template;
class WorldEntityStatic;

// The view of one thing on an island: a monster, a structure, a decoration. It keeps its animation in step
// with the player's entity and the grid, and answers to fingers. The grid makes it from a template, gives it
// its definition (`Init`) and its entity (`setInstanceItem`), and puts it on a cell (`InitOnGrid`).
//
// A derived class overrides what is particular to it and calls the base's operation too, unless that does
// nothing.
class UIGameEntity : public Component, public IAndroidBackHandleable {
 public:
  static void describe(TypeBuilder<UIGameEntity>& type);

  // --- what it shows
  virtual void Init(const EntityStatic& entry);
  const WorldEntityStatic* staticData = nullptr;
  // None while the player does not own it yet. A full sync may have replaced the player: the view then lives
  // on for some frames with the old entity.
  const WorldEntityPtr& InstanceItem() const { return instanceItem_; }
  virtual void setInstanceItem(WorldEntityPtr item);
  std::int32_t EntityId() const;    // in the catalogue; 0 for none
  std::int32_t InstanceId() const;  // 0 for none
  virtual EntityType Type() const { return EntityType::GENERIC; }
  virtual std::string EntityName() const;  // in the player's language

  // --- where it stands
  Ref<Grid> grid;
  GridObject* GridObj() const;  // none while it is moved
  virtual void InitOnGrid(GridObject& place);
  bool InitializedOnGrid = false;
  std::int32_t width() const;  // in cells, on this island
  std::int32_t height() const;
  IVec2 flippedSize() const;  // as it is mirrored now
  bool Flipped() const;
  bool getLocalFlip() const { return localFlip_; }  // while it is moved, the player can mirror it
  void FlipLocally();
  Event<UIGameEntity&> onEntityFlipped;
  // What stands nearer to the chunk's corner covers what is farther away.
  int GetAnimSortOrder() const;
  static float getGridObjDistance(const GridObject& place);

  // --- how it looks
  virtual AnimRenderer2D* GetAnimRenderer() const;  // none when it has none
  virtual void SetAnimSortingLayer(SortingLayer layer);
  virtual void UpdateAnimSortOrder();
  virtual void UpdateAnimFlip();
  virtual void UpdateAnimScale();
  virtual std::shared_ptr<AnimData2D> GetDefaultAnim() const { return nullptr; }
  void RefreshMaterialProperties();  // puts the definition's textures on the materials
  void Tint(Color color);
  Vec2 VisualExtraScale{1};  // on top of all others, for a moment
  // Grows from nothing to its size, once.
  void Show();
  virtual Routine<> IntroScale(SceneObject& grows);
  Event<UIGameEntity&> OnIntroScaleComplete;

  // --- its animation's points, read once there is one
  bool AnimationsLoaded = false;
  Event<UIGameEntity&> OnAnimationsLoaded;
  virtual float GetLocalPosY() const;  // at which its feet are on the ground
  virtual Vec3 NotificationOffset() const { return Vec3(notificationOffset_, 0); }
  Vec3 CameraCenterOffset() const;  // in the world
  Vec2 ProgressBarOffset() const { return progressBarOffset_; }

  // --- time. What is selected or moved ticks in every frame, the others about once a second
  virtual void Tick();
  virtual void Poll() {}  // once for each second of the game
  Event<> onTickEvent;

  // --- touches and the context bar
  virtual bool CanSelect() const;
  bool AllowTouch = true;
  bool IsSelected() const;
  virtual void Select();
  virtual void Deselect();
  Event<> onSelectEvent, onDeselectEvent;
  virtual std::shared_ptr<ContextStatic> SelectedContext() const { return selectedContext; }
  virtual bool CanShowSelectedContext() const;
  virtual void UpdateActiveContext();  // after anything that changes what can be done with it
  Ref<SceneObject> ActiveMenu;         // the menu that it has opened, which closes with the selection
  bool HasMenu() const;                // and it is not on its way out
  virtual void DisplayMenu() {}
  MenuScript* openMenu(std::string_view menuName);  // about this view, as its own; none without menus
  void CloseActiveMenu();
  virtual void CollectRewards() {}
  virtual void RequestNewOrder() {}

  // --- moving
  bool Draggable = false;  // while the player holds it
  bool dragging = false;   // and the finger is down
  bool isMoving() const { return isMoving_; }
  virtual void BeginDrag() { dragging = Draggable; }
  virtual void StartMoving();
  virtual void StopMoving();
  virtual void OnEntityLifted();
  virtual void OnEntityPlaced(bool cancelled);
  // Lets the player place what has come out of this structure's queue, and says whether they have. Until then
  // it stays in the queue.
  Routine<bool> placeCrafted(const EntityStatic& entry, std::int32_t queueIndex, bool useLoadingEntity);
  Event<> onStartMovingEvent, onStopMovingEvent;

  // --- selling and speeding up, which ask the player first
  virtual void SellEntity();
  virtual void ConfirmSpeedUp();           // of what it works on now
  virtual void OnSpeedUpConfirmation() {}  // the player has paid for one thing, or watches an advertisement
  void SpeedUp(const std::shared_ptr<ServerCommand>& command,
               const std::shared_ptr<const ServerCommand>& promised = nullptr);  // whose price was shown

  // --- its part in the song
  virtual bool isMuted() const;
  int getVolume() const;  // percent
  void Mute() { setMute(!isMuted()); }
  virtual void setMute(bool mute);
  virtual void setVolume(int volume);  // to be heard; nothing is kept
  virtual void commitVolume(bool cancel);
  void RefreshMidiState();  // as it is kept

  // --- what floats above it. A derived class makes its icon from a template and registers it
  virtual void CreateNotificationObject() {}
  virtual void DestroyNotification();
  void RegisterNotification(SceneObject& icon);  // and puts it in its place
  virtual Vec3 NotificationLocalScale() const { return Vec3(1); }
  virtual SceneObject& WorldHUDRoot() { return object(); }
  const Ref<SceneObject>& notificationIcon() const { return notificationIcon_; }
  // One for each view; made when there is none. The target is what it counts for, this view unless given.
  SceneObject* CreateProgressBar(Vec2 offset, UIGameEntity* target = nullptr);
  void DestroyProgressBar();
  virtual SceneObject& ProgressBarRoot() { return object(); }
  const Ref<SceneObject>& progressBar() const { return progressBar_; }
  Ref<SceneObject> unlockTooltip;  // which the HUD shows for a moment

  // --- away for a while, with something in its place
  Ref<SceneObject> ActivePlaceholder;
  virtual void OnReplacedWithPlaceholder(SceneObject& placeholder) { ActivePlaceholder = placeholder; }
  virtual void OnPlaceholderDestroyed();

  // --- from the template
  std::shared_ptr<ContextStatic> selectedContext, activeContext, movingContext;
  std::shared_ptr<Template> placeholderTemplate, collectedItemTemplate;
  std::vector<Stat> statEntries;  // for the info menu

  virtual void CleanUp();  // the grid is about to destroy it
  void AndroidBackPressed() override;
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

  std::shared_ptr<Template> madeFrom;  // kept, so that the next of its kind need not load it

 protected:
  virtual void playTapSound() const;
  void standOnGround();
  virtual void OnAnimChange(AnimRenderer2D& renderer, const std::shared_ptr<AnimData2D>& before,
                            const std::shared_ptr<AnimData2D>& now);
  // Asks whether to pay for it or to watch an advertisement. An index is that of an item with its own timer.
  void ShowSpeedUpConfirmation(ServerTime completionTime, std::int32_t index = 0);

 private:
  void readControlPoints(const AnimRenderer2D& renderer);
  void drag();
  Routine<> sell();

  WorldEntityPtr instanceItem_;
  Vec2 notificationOffset_{0}, cameraCenterOffset_{0}, progressBarOffset_{0};
  Ref<SceneObject> notificationIcon_, progressBar_;
  Vec3 fullScale_{1};  // when nothing of it is to be seen yet
  bool isShown_ = false;
  bool localFlip_ = false;
  bool isMoving_ = false;
  int uiVolume_ = 100;
  ServerTime lastPoll_;
};

}  // namespace quav
