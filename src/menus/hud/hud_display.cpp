#include "menus/hud/hud_display.h"

#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/panel.h"
#include "island/entities/ui_game_entity.h"
#include "island/overlay/notification_icon.h"
#include "island/overlay/object_progress_bar.h"
#include "localization/vyk_localization.h"
#include "menus/context/context_bar_script.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/level_display.h"
#include "menus/social/visit_banners.h"
#include "model/catalogue/entities/world_entity_static.h"
#include "ui/core/hud_port.h"
#include "ui/core/island_camera.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

class HudDisplay final : public HudPort {
 public:
  explicit HudDisplay(HUDScript& hud) : hud_(hud) {
    hud.HudButtonPressed.subscribe(&hud, [this] { HudButtonPressed(); });
    hud.PlayerLevelUp.subscribe(&hud, [this](std::int32_t level) { PlayerLevelUp(level); });
  }

  // --- the context bar
  void QueueContext(const std::shared_ptr<ContextStatic>& context) override {
    hud_.contextbar_->QueueContext(context);
  }
  const ContextStatic* activeContext() const override { return hud_.contextbar_->ActiveContext().get(); }
  void ShowDefault() override { hud_.contextbar_->ShowDefault(); }
  void Show() override { hud_.contextbar_->Show(); }
  void Hide() override { hud_.contextbar_->Hide(); }
  void Enable() override { hud_.contextbar_->Enable(); }
  void Disable() override { hud_.contextbar_->Disable(); }
  void SetButtonEnabled(std::string_view name, bool enabled) override {
    hud_.contextbar_->SetButtonEnabled(name, enabled);
  }

  // --- what the player has
  void ItemsGained(const std::vector<Gain>& gains) override {
    if (gains.size() == 1) {
      const Gain& gain = gains.front();
      return void(
          hud_.ItemGained(gain.source, gain.items, gain.showsQuantities, nullptr, nullptr, gain.isSilent));
    }
    std::vector<ItemGain> all;
    for (const Gain& gain : gains) all.push_back({gain.items, gain.source});
    hud_.ItemsGained(std::move(all));
  }
  void ItemRemoved(const InventoryEntityList& items) override { hud_.ItemRemoved(items); }
  void SetCurrencies() override { hud_.RefreshHUD(); }
  void SetXpImmediate() override { hud_.level->SetXpImmediate(); }
  void TweenXp() override { hud_.TweenXp(); }
  void ShowIAPStatic(const EntityStatic& currency) override { hud_.ShowIAPStatic(currency); }

  // --- the buttons at the side
  void ShowFeature(HudFeature feature, bool visible) override { hud_.ShowFeature(feature, visible); }

  // --- modes
  void ToggleButtons(bool enabled) override { hud_.ToggleButtons(enabled); }
  void setUsable(bool usable) override {
    usable ? Enable() : Disable();
    hud_.SetIAPEnabled(usable);
    hud_.SetLeftMenuButtonsClickable(usable);
  }
  void showIsland(bool ofAFriend) override {
    if (ViewModeEnabled()) SetViewModeEnabled(false);
    hud_.SetHUDComponentsEnabled(!ofAFriend, hud_.friendHUDTogglable);
    const auto menus = UIManager::Instance();
    auto* banner = menus->FindActiveMenuOfType<VisitingIslandMenuScript>();
    if (!banner && ofAFriend) banner = menus->PushMenu<VisitingIslandMenuScript>("menu_friend_visiting");
    if (banner) ofAFriend ? banner->Init() : banner->Leave();
  }
  void showStoring(bool active) override { hud_.SetHUDComponentsEnabled(!active, hud_.storageModeTogglable); }
  void SetViewModeEnabled(bool enabled) override { hud_.SetViewModeEnabled(enabled, false); }
  bool ViewModeEnabled() const override { return hud_.ViewModeEnabled(); }

  // --- what hangs over views
  SceneObject* elementRoot() const override { return hud_.UIWorldElementRoot.get(); }
  SceneObject* makeItemInfo(SceneObject& parent) const override {
    const auto& source = hud_.entityStaticInfoWidgetTemplate;
    return source ? &source->copy(parent.scene(), &parent) : nullptr;
  }
  SceneObject* CreateProgressBar(UIGameEntity& view, Vec2 offset, SceneObject& root,
                                 UIGameEntity& target) override {
    if (!hud_.progressBarTemplate) return nullptr;
    auto& bar = hud_.progressBarTemplate->copy(view.scene(), &root).require<ObjectProgressBar>();
    bar.Init(view, offset, root, target);
    hud_.overlay.RegisterProgressBar(view, bar);
    return &bar.object();
  }
  void RegisterNotificationIcon(UIGameEntity& view, SceneObject& icon) override {
    hud_.overlay.RegisterNotificationIcon(view, icon.require<NotificationIcon>());
  }
  void setOrderOfAttached(const UIGameEntity& view, int order) override {
    hud_.overlay.setOrder(view, order);
  }
  void fadeProgressBar(const UIGameEntity& view, bool visible) override {
    ObjectProgressBar* bar = hud_.overlay.GetProgressBar(view);
    if (bar) visible ? bar->FadeIn() : bar->FadeOut("");
  }
  void removeProgressBar(const UIGameEntity& view) override { hud_.overlay.DeregisterProgressBar(view); }
  void removeNotificationIcon(const UIGameEntity& view) override {
    hud_.overlay.DeregisterNotificationIcon(view);
  }
  void DisplayUnlockTooltip(UIGameEntity& view, SceneObject& parent) override {
    if (!hud_.unlockLevelTooltipTemplate || !view.staticData || view.unlockTooltip) return;
    SceneObject& tooltip = hud_.unlockLevelTooltipTemplate->copy(view.scene(), &parent);
    view.unlockTooltip = tooltip;
    tooltip.getInChildren<Label>()->setText(VykLocalization::getString(
        "LABEL_UNLOCKS_AT_LEVEL", {{"{LEVEL}", std::to_string(view.staticData->level)}}));
    tooltip.require<Panel>().sortingOrder = view.GetAnimSortOrder() + 3;
    // As large on the screen from wherever the player looks.
    const IslandCamera* camera = IslandCamera::main(view.scene());
    if (camera) tooltip.transform().setScale(tooltip.transform().scale() * camera->zoom().current);
    view.startRoutine([](Ref<SceneObject> shown) -> Routine<> {
      co_await seconds(3);
      if (shown) shown->destroy();
    }(tooltip));
  }
  void ClearAttachedEntities() override { hud_.overlay.ClearAttachedEntities(); }

 private:
  HUDScript& hud_;
};

}  // namespace

std::shared_ptr<HudPort> makeHudDisplay(HUDScript& hud) { return std::make_shared<HudDisplay>(hud); }

}  // namespace quav
