#include "ui/core/ui_manager.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/ui/panel.h"
#include "engine/ui/ui_root.h"
#include "foundation/content/obj_load_request.h"
#include "foundation/singletons/per_engine.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/game/server_command.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"
#include "ui/core/menu_interface.h"
#include "ui/core/menu_script.h"
#include "ui/popups/buy_materials_confirmation_script.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/listed_items.h"
#include "ui/popups/missing_costume_script.h"
#include "ui/popups/notification_script.h"

namespace quav {
namespace {

struct Shared {
  Ref<UIManager> instance;
  Event<> startComplete;
};
PerEngine<Shared>& shared() {
  static auto& shared = *new PerEngine<Shared>;
  return shared;
}

template <class Wanted>
BuyMaterialsConfirmationScript* displayBuyMaterials(UIManager& manager, const std::string& text,
                                                    Wanted& wanted,
                                                    std::string_view menu = "menu_popup_buy_materials") {
  auto* popup = manager.PushMenu<BuyMaterialsConfirmationScript>(menu, manager.frontPopupRoot.get());
  if (popup) popup->Init(text, wanted);
  return popup;
}

}  // namespace

void UIManager::describe(TypeBuilder<UIManager>& type) {
  type.base<Component>();
  type.fields<&UIManager::bundledMenuTemplates_, &UIManager::preloadedMenuTemplates_, &UIManager::hudPanel,
              &UIManager::frontPopupRoot, &UIManager::frontPopupBoundsWidget, &UIManager::queuedMenuRoot,
              &UIManager::HUDTemplate, &UIManager::zodiacChartsTemplate,
              &UIManager::islandTransitionDuration>();
  type.operation("PopMenu", &UIManager::PopMenu);
  type.operation("PopAll", &UIManager::PopAll);
}

Ref<UIManager> UIManager::Instance() {
  if (!Engine::exists()) return {};
  Ref<UIManager>& instance = shared()->instance;
  if (!instance) {
    const auto found = Engine::current().scene().all<UIManager>();
    instance = found.empty() ? nullptr : found.front();
  }
  return instance;
}

bool UIManager::Exists() { return Engine::exists() && shared()->instance && shared()->instance->hud; }
Event<>& UIManager::OnStartComplete() { return shared()->startComplete; }

void UIManager::OnStarted() {
  applySafeArea();
  for (const auto& menu : preloadedMenuTemplates_) registerTemplate(menu);
  InterfacePort::install(std::make_shared<MenuInterface>());
  AndroidInputRouter::Instance();  // listens from now on, whether or not anybody registers
  OnStartComplete()();
}

// Half of the margin on both sides, so that the menus stay in the middle.
void UIManager::applySafeArea() {
  Widget* panel = object().get<Widget>();
  if (!panel) return;
  const Rect safe = engine().input().screen().safeArea;
  Anchors& anchors = panel->anchors();
  anchors.left.absolute = static_cast<int>(safe.x) / 2;
  anchors.right.absolute = -anchors.left.absolute;
  anchors.bottom.absolute = static_cast<int>(safe.y) / 2;
  anchors.top.absolute = -anchors.bottom.absolute;
  for (Widget* widget : object().allInChildren<Widget>(Inactive::include)) widget->updateAnchors();
}

// --- templates

std::shared_ptr<Template> UIManager::FindMenuTemplate(std::string_view menuName) const {
  const auto* found = menuDictionary_.find(menuName);
  return found ? *found : nullptr;
}

void UIManager::registerTemplate(const std::shared_ptr<Template>& menu) {
  if (!menu) return;
  if (HasMenu(menu->name())) Log::error("Dupilcate Key: {}", menu->name());
  menuDictionary_[menu->name()] = menu;
}

Routine<> UIManager::LoadHUD() {
  if (!enabled() || hud) co_return;
  if (HUDTemplate) {
    const auto loaded = co_await WaitForObjLoadRequest(HUDTemplate);
    if (loaded) loaded->copy(scene(), hudPanel.get());
  }
  const auto menus = co_await WaitForObjLoadRequest(bundledMenuTemplates_);
  if (!menus) co_return;
  for (const auto& menu : menus->menuTemplates) registerTemplate(menu);
}

void UIManager::ClearPreloadedTemplates() {
  for (const auto& menu : preloadedMenuTemplates_) {
    if (menu) menuDictionary_.erase(menu->name());
  }
  preloadedMenuTemplates_.clear();
  startRoutine(releaseMemory());
}

Routine<> UIManager::releaseMemory() {
  co_await nextFrame();
  engine().assets().releaseUnused();
}

// --- opening

SceneObject* UIManager::make(const Template& source, std::string_view menuName, SceneObject& parent) {
  SceneObject& menu = source.copy(scene(), &parent);
  menu.setName(std::string(menuName));
  if (menu.get<MenuScript>()) return &menu;
  Log::error("The menu {} has no MenuScript", menuName);
  menu.destroy();
  return nullptr;
}

SceneObject* UIManager::PushMenu(std::string_view menuName, SceneObject* targetPanel) {
  if (!enabled()) return nullptr;
  const auto found = FindMenuTemplate(menuName);
  if (!found) {
    Log::error("ERROR: Couldn't find menu with name: {}", menuName);
    return nullptr;
  }
  SceneObject* menu = make(*found, menuName, targetPanel ? *targetPanel : object());
  if (menu) show(*menu, menu->name());
  return menu;
}

SceneObject* UIManager::QueueMenu(std::string_view menuName, SceneObject* targetPanel) {
  const auto found = enabled() ? FindMenuTemplate(menuName) : nullptr;
  SceneObject* menu = found ? make(*found, menuName, queuedMenuRoot ? *queuedMenuRoot : object()) : nullptr;
  if (!menu) return nullptr;
  menu->require<MenuScript>().Init();
  queuedMenus_.push_back({std::string(menuName), menu, targetPanel});
  PushQueuedMenu();
  return menu;
}

void UIManager::PushQueuedMenu() {
  while (activeMenus_.empty() && !queuedMenus_.empty()) {
    const QueuedMenu next = std::move(queuedMenus_.front());
    queuedMenus_.pop_front();
    if (!next.menu) continue;  // gone while it waited
    next.menu->setParent(next.targetPanel ? next.targetPanel.get() : &object(), Keep::localPlace);
    if (Widget* widget = next.menu->get<Widget>()) widget->updateAnchors();
    show(*next.menu, next.name);
  }
}

void UIManager::show(SceneObject& menu, const std::string& menuName) {
  auto& script = menu.require<MenuScript>();
  script.ReadyToPop.subscribe(this, &UIManager::PopFromMenuList);
  activeMenus_.emplace_back(menu);
  AudioManager::PlaySound(script.SoundOnEnter, AudioManager::SoundContext::MENU);
  script.Show();
  MenuPushed(menuName);
}

// --- closing

void UIManager::PopMenu() {
  if (enabled() && TopMenu()) PopSpecificMenu(TopMenu());
}

void UIManager::PopSpecificMenu(SceneObject* targetMenu) {
  if (!targetMenu || !contains(activeMenus_, Ref(targetMenu))) return;
  targetMenu->require<MenuScript>().PopMenu();
  MenuPopped();
}

void UIManager::PopAll() {
  if (!enabled()) return;
  for (const Ref<SceneObject>& menu : std::vector(activeMenus_)) {
    auto* script = menu ? menu->get<MenuScript>() : nullptr;
    if (script && !script->sceneRequired) script->PopMenu();
  }
}

void UIManager::PopFromMenuList(SceneObject& menu) {
  if (!enabled()) return;
  if (std::erase(activeMenus_, Ref(menu)) > 0) {
    menu.destroy();
    if (activeMenus_.empty() && queuedMenus_.empty()) MenuPopped();
  }
  std::erase_if(activeMenus_, [](const Ref<SceneObject>& one) { return !one; });
  startRoutine(AttemptPushQueuedMenu());
}

Routine<> UIManager::AttemptPushQueuedMenu() {
  co_await endOfFrame();
  PushQueuedMenu();
}

// --- what is open

SceneObject* UIManager::FindActiveMenuByName(std::string_view menuName) const {
  for (auto menu = activeMenus_.rbegin(); menu != activeMenus_.rend(); ++menu) {
    if (*menu && (*menu)->name() == menuName) return menu->get();
  }
  return nullptr;
}

bool UIManager::HUDElementTouched(Vec2 touchPos) const {
  const auto* root = object().getInParents<UiRoot>();
  if (!root) return false;
  const auto hits = engine().physics().castAll(root->camera().screenToRay(touchPos),
                                               {LayerMask::of({"HUD", "Dragging"}), 1000});
  // The buttons that the context bar hides are still there, only clipped.
  return std::ranges::any_of(hits, [](const RayHit& hit) {
    const Panel* panel = hit.object().getInParents<Panel>();
    return !panel || panel->shows(hit.point);
  });
}

void UIManager::LeaveFriendIsland() {
  if (enabled()) GameServerState::Instance().returnHome();
}

MenuScript* openMenu(std::string_view menuName, SceneObject* targetPanel) {
  auto* menu = UIManager::Instance()->PushMenu<MenuScript>(menuName, targetPanel);
  if (menu) menu->Init();
  return menu;
}

void showInShop(std::int32_t entityId) {
  const Ref<UIManager> menus = UIManager::Instance();
  menus->PopAll();
  auto* shop = menus->PushMenu<MenuScript>("menu_blade");
  if (shop && shop->object().send("FocusEntity", entityId) == 0) shop->Init();
}

// --- questions and news

NotificationScript* UIManager::DisplayNotification(const std::string& text) {
  constexpr std::string_view early = "menu_login_notification";
  auto* popup =
      PushMenu<NotificationScript>(HasMenu(early) ? early : "menu_popup_notification", frontPopupRoot.get());
  if (popup) popup->Init(text);
  return popup;
}

BuyMaterialsConfirmationScript* UIManager::DisplayBuyMaterials(const std::string& text,
                                                               ServerCommand& command) {
  return displayBuyMaterials(*this, text, command);
}
BuyMaterialsConfirmationScript* UIManager::DisplayBuyMaterials(const std::string& text,
                                                               const RecipeStatic& recipe) {
  return displayBuyMaterials(*this, text, recipe);
}
BuyMaterialsConfirmationScript* UIManager::DisplayBuyMaterials(const std::string& text, const Quest& order) {
  return displayBuyMaterials(*this, text, order);
}

BuyMaterialsConfirmationScript* UIManager::DisplayBuyCurrency(const std::string& text,
                                                              ServerCommand& command) {
  const ListedItems price = listed(command.cost(*GameServerState::Instance().activePlayer));
  const EntityStatic* first = price.empty() ? nullptr : price.front().entity;
  const bool isMoney = first && (first->databaseId == CoinsID() || first->databaseId == DiamondsID());
  // The way to the store is the way to money: for anything else there is nothing to say yes to.
  if (!isMoney)
    return displayBuyMaterials(*this, "ERROR_INSUFFICIENT_ITEM", command, "menu_popup_missing_materials");
  auto* popup = DisplayBuyMaterials(text, command);
  if (popup) {
    popup->SetCallback([first](bool confirmed) {
      if (confirmed) HudPort::current().ShowIAPStatic(*first);
    });
  }
  return popup;
}

MissingCostumeScript* UIManager::DisplayMissingCostume(const std::string& text, const RecipeStatic& recipe) {
  auto* popup = PushMenu<MissingCostumeScript>("menu_popup_missing_costume", frontPopupRoot.get());
  if (popup) popup->Init(text, recipe);
  return popup;
}

ConfirmationScript* UIManager::DisplayConfirmation(const std::string& text) {
  constexpr std::string_view early = "menu_popup_login_confirmation";
  auto* popup =
      PushMenu<ConfirmationScript>(HasMenu(early) ? early : "menu_popup_confirmation", frontPopupRoot.get());
  if (popup) popup->Init(text);
  return popup;
}

}  // namespace quav
