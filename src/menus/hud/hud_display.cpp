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
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

// Of the scene that runs; none between two scenes.
HUDScript* hud() {
  const auto manager = UIManager::Instance();
  return manager ? manager->hud.get() : nullptr;
}

class HudDisplay final : public HudPort {
 public:
  // --- the context bar
  void QueueContext(const std::shared_ptr<ContextStatic>& context) override {
    if (hud()) hud()->contextbar_->QueueContext(context);
  }
  const ContextStatic* activeContext() const override {
    return hud() ? hud()->contextbar_->ActiveContext().get() : nullptr;
  }
  void ShowDefault() override {
    if (hud()) hud()->contextbar_->ShowDefault();
  }
  void Show() override {
    if (hud()) hud()->contextbar_->Show();
  }
  void Hide() override {
    if (hud()) hud()->contextbar_->Hide();
  }
  void Enable() override {
    if (hud()) hud()->contextbar_->Enable();
  }
  void Disable() override {
    if (hud()) hud()->contextbar_->Disable();
  }
  void SetButtonEnabled(std::string_view name, bool enabled) override {
    if (hud()) hud()->contextbar_->SetButtonEnabled(name, enabled);
  }

  // --- what the player has
  void ItemsGained(const std::vector<Gain>& gains) override {
    if (!hud()) return;
    if (gains.size() == 1) {
      const Gain& gain = gains.front();
      return void(hud()->ItemGained(gain.source, gain.items, true, nullptr, nullptr, gain.isSilent));
    }
    std::vector<ItemGain> all;
    for (const Gain& gain : gains) all.push_back({gain.items, gain.source});
    hud()->ItemsGained(std::move(all));
  }
  void ItemRemoved(const InventoryEntityList& items) override {
    if (hud()) hud()->ItemRemoved(items);
  }
  void SetCurrencies() override {
    if (hud()) hud()->RefreshHUD();
  }
  void SetXpImmediate() override {
    if (hud()) hud()->level->SetXpImmediate();
  }
  void TweenXp() override {
    if (hud()) hud()->TweenXp();
  }
  void ShowIAPStatic(const EntityStatic& currency) override {
    if (hud()) hud()->ShowIAPStatic(currency);
  }

  // --- the buttons at the side
  void ShowFeature(HudFeature feature, bool visible) override {
    if (hud()) hud()->ShowFeature(feature, visible);
  }

  // --- modes
  void ToggleButtons(bool enabled) override {
    if (hud()) hud()->ToggleButtons(enabled);
  }
  void setUsable(bool usable) override {
    if (!hud()) return;
    usable ? Enable() : Disable();
    hud()->SetIAPEnabled(usable);
    hud()->SetLeftMenuButtonsClickable(usable);
  }
  void showIsland(bool ofAFriend) override {
    if (!hud()) return;
    hud()->SetHUDComponentsEnabled(!ofAFriend, hud()->friendHUDTogglable);
    const auto menus = UIManager::Instance();
    auto* banner = menus->FindActiveMenuOfType<VisitingIslandMenuScript>();
    if (!banner && ofAFriend) banner = menus->PushMenu<VisitingIslandMenuScript>("menu_friend_visiting");
    if (banner) ofAFriend ? banner->Init() : banner->Leave();
  }
  void showStoring(bool active) override {
    if (hud()) hud()->SetHUDComponentsEnabled(!active, hud()->storageModeTogglable);
  }
  void SetViewModeEnabled(bool enabled) override {
    if (hud()) hud()->SetViewModeEnabled(enabled, false);
  }
  bool ViewModeEnabled() const override { return hud() && hud()->ViewModeEnabled(); }
  bool TeleportingMonster() const override { return hud() && hud()->TeleportingMonster(); }
  bool isTeaching() const override { return hud() && hud()->Tutorial(); }
  void TeleportMonster(std::int32_t teleporterId, std::int32_t monsterId, std::int32_t islandId) override {
    if (hud()) hud()->TeleportMonster(teleporterId, monsterId, islandId);
  }
  bool LaunchTutorial(std::shared_ptr<const TutorialSet> set) override {
    return hud() && hud()->LaunchTutorial(std::move(set));
  }

  // --- what hangs over views
  SceneObject* elementRoot() const override { return hud() ? hud()->UIWorldElementRoot.get() : nullptr; }
  SceneObject* makeItemInfo(SceneObject& parent) const override {
    const auto& source = hud() ? hud()->entityStaticInfoWidgetTemplate : nullptr;
    return source ? &source->copy(parent.scene(), &parent) : nullptr;
  }
  SceneObject* CreateProgressBar(UIGameEntity& view, Vec2 offset, SceneObject& root,
                                 UIGameEntity& target) override {
    if (!hud() || !hud()->progressBarTemplate) return nullptr;
    auto& bar = hud()->progressBarTemplate->copy(view.scene(), &root).require<ObjectProgressBar>();
    bar.Init(view, offset, root, target);
    hud()->overlay.RegisterProgressBar(view, bar);
    return &bar.object();
  }
  void RegisterNotificationIcon(UIGameEntity& view, SceneObject& icon) override {
    if (hud()) hud()->overlay.RegisterNotificationIcon(view, icon.require<NotificationIcon>());
  }
  void setOrderOfAttached(const UIGameEntity& view, int order) override {
    if (hud()) hud()->overlay.setOrder(view, order);
  }
  void fadeProgressBar(const UIGameEntity& view, bool visible) override {
    ObjectProgressBar* bar = hud() ? hud()->overlay.GetProgressBar(view) : nullptr;
    if (bar) visible ? bar->FadeIn() : bar->FadeOut("");
  }
  void removeProgressBar(const UIGameEntity& view) override {
    if (hud()) hud()->overlay.DeregisterProgressBar(view);
  }
  void removeNotificationIcon(const UIGameEntity& view) override {
    if (hud()) hud()->overlay.DeregisterNotificationIcon(view);
  }
  void DisplayUnlockTooltip(UIGameEntity& view, SceneObject& parent) override {
    if (!hud() || !hud()->unlockLevelTooltipTemplate || !view.staticData) return;
    SceneObject& tooltip = hud()->unlockLevelTooltipTemplate->copy(view.scene(), &parent);
    tooltip.getInChildren<Label>()->setText(VykLocalization::getString(
        "LABEL_UNLOCKS_AT_LEVEL", {{"{LEVEL}", std::to_string(view.staticData->level)}}));
    tooltip.require<Panel>().sortingOrder = view.GetAnimSortOrder() + 3;
    view.startRoutine([](Ref<SceneObject> shown) -> Routine<> {
      co_await seconds(3);
      if (shown) shown->destroy();
    }(tooltip));
  }
  void ClearAttachedEntities() override {
    if (hud()) hud()->overlay.ClearAttachedEntities();
  }
};

}  // namespace

void installHudDisplay() {
  HudPort::install(std::make_shared<HudDisplay>());
  hud()->HudButtonPressed.subscribe(hud(), [] { HudPort::current().HudButtonPressed(); });
  hud()->PlayerLevelUp.subscribe(hud(), [](std::int32_t level) { HudPort::current().PlayerLevelUp(level); });
}

}  // namespace quav
