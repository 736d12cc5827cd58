#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/ordered_map.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "ui/core/menu_template_list.h"

namespace quav {

class BuyMaterialsConfirmationScript;
class ConfirmationScript;
class HUDScript;
class MenuScript;
class MissingCostumeScript;
class NotificationScript;
class Quest;
class RecipeStatic;
class ServerCommand;
class Widget;

// Opens every menu and popup by the name of its template, keeps the open ones in a stack, and lets others
// wait until no menu is open at all. It stands on the root panel of the menus.
class UIManager : public Component {
 public:
  static void describe(TypeBuilder<UIManager>& type);

  static Ref<UIManager> Instance();  // none in a scene without menus
  static bool Exists();              // with its HUD
  static Event<>& OnStartComplete();

  // --- opening; none when the manager is disabled. In place of a menu that does not exist the player sees
  // that there is none yet; it has no class to call

  // On top of all others, below that panel or the manager itself. Two of one name are two menus.
  SceneObject* PushMenu(std::string_view menuName, SceneObject* targetPanel = nullptr);
  template <class Menu>
  Menu* PushMenu(std::string_view menuName, SceneObject* targetPanel = nullptr);
  // Made and initialised now, and shown when no menu is open.
  SceneObject* QueueMenu(std::string_view menuName, SceneObject* targetPanel = nullptr);
  void PushQueuedMenu();
  Event<const std::string&> MenuPushed;

  // --- closing. A menu may refuse, and stays in the stack until its exit is over
  void PopMenu();  // the top one
  void PopSpecificMenu(SceneObject* targetMenu);
  void PopAll();  // but for those that the scene requires
  // A close was asked for; and again when the last menu has gone and none waits.
  Event<> MenuPopped;

  // --- what is open
  int ActiveMenus() const { return static_cast<int>(activeMenus_.size()); }
  int QueuedMenus() const { return static_cast<int>(queuedMenus_.size()); }
  bool HasQueued() const { return !queuedMenus_.empty(); }
  SceneObject* TopMenu() const { return activeMenus_.empty() ? nullptr : activeMenus_.back().get(); }
  SceneObject* GetBottomMenu() const { return activeMenus_.empty() ? nullptr : activeMenus_.front().get(); }
  SceneObject* FindActiveMenuByName(std::string_view menuName) const;  // the uppermost
  template <class Menu>
  Menu* FindActiveMenuOfType() const;  // the lowest

  // --- questions and news that every part of the game has
  // The text is a key or stands for itself.
  NotificationScript* DisplayNotification(const std::string& text);
  ConfirmationScript* DisplayConfirmation(const std::string& text);  // shown as it is
  // Offers to buy what a command costs, a recipe takes, or an order wants to be fed.
  BuyMaterialsConfirmationScript* DisplayBuyMaterials(const std::string& text, ServerCommand& command);
  BuyMaterialsConfirmationScript* DisplayBuyMaterials(const std::string& text, const RecipeStatic& recipe);
  BuyMaterialsConfirmationScript* DisplayBuyMaterials(const std::string& text, const Quest& order);
  // The same, and a yes leads to the store. What no store has is only told.
  BuyMaterialsConfirmationScript* DisplayBuyCurrency(const std::string& text, ServerCommand& command);
  MissingCostumeScript* DisplayMissingCostume(const std::string& text, const RecipeStatic& recipe);

  // --- templates
  std::shared_ptr<Template> FindMenuTemplate(std::string_view menuName) const;
  bool HasMenu(std::string_view menuName) const { return menuDictionary_.contains(menuName); }
  // Loads the HUD and the menus of the content.
  Routine<> LoadHUD();
  // The menus that were there before any content, once the load screen is gone.
  void ClearPreloadedTemplates();

  // Whether that point of the screen, in pixels, is on the HUD or on something that is being dragged.
  bool HUDElementTouched(Vec2 touchPos) const;
  void LeaveFriendIsland();

  Ref<HUDScript> hud;  // sets itself
  Ref<SceneObject> hudPanel;
  Ref<SceneObject> frontPopupRoot;  // before the HUD
  Ref<Widget> frontPopupBoundsWidget;
  Ref<SceneObject> queuedMenuRoot;  // hidden
  TemplateRef HUDTemplate, zodiacChartsTemplate;
  double islandTransitionDuration = 3;  // seconds, while nobody can touch the island
  bool blockAdsOnFocus = false;         // once, when the app is left for a moment on purpose

  void OnStarted() override;

 private:
  struct QueuedMenu {
    std::string name;
    Ref<SceneObject> menu, targetPanel;
  };

  void registerTemplate(const std::shared_ptr<Template>& menu);
  SceneObject* make(const Template& menu, std::string_view menuName, SceneObject& parent);
  void show(SceneObject& menu, const std::string& menuName);
  void PopFromMenuList(SceneObject& menu);
  Routine<> AttemptPushQueuedMenu();
  Routine<> releaseMemory();
  void applySafeArea();

  std::vector<Ref<SceneObject>> activeMenus_;  // the top one last
  std::deque<QueuedMenu> queuedMenus_;
  OrderedMap<std::string, std::shared_ptr<Template>> menuDictionary_;
  std::vector<std::shared_ptr<Template>> preloadedMenuTemplates_;
  MenuTemplateListRef bundledMenuTemplates_;
};

// Opens a menu that needs nothing but its name. One that does not exist yet is announced, and none.
MenuScript* openMenu(std::string_view menuName, SceneObject* targetPanel = nullptr);
void showInShop(std::int32_t entityId);  // in place of all other menus

template <class Menu>
Menu* UIManager::PushMenu(std::string_view menuName, SceneObject* targetPanel) {
  SceneObject* menu = PushMenu(menuName, targetPanel);
  return menu ? menu->get<Menu>() : nullptr;
}

template <class Menu>
Menu* UIManager::FindActiveMenuOfType() const {
  for (const Ref<SceneObject>& menu : activeMenus_) {
    if (Menu* found = menu ? menu->get<Menu>() : nullptr) return found;
  }
  return nullptr;
}

}  // namespace quav
