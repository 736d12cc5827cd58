#pragma once

#include <memory>
#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class FittedAnimation;
class Layout;
class Monster;
class Offer;
class RecipeStatic;
class SpriteWidget;
class Template;
class TextInput;
class Toggle;
class UIGameEntity;
class UIMonster;

// Tells about something on the island, its target: how it looks, what it is, and its view's `statEntries`. A
// monster can be given another name and put on its costume, and shows on which islands it could live.
class InfoMenuScript final : public MenuScript {
 public:
  static constexpr int MAX_NAME_LENGTH = 15;

  static void describe(TypeBuilder<InfoMenuScript>& type);
  void Init() override;
  void OnStarted() override;
  void CloseMenu() override;
  void AndroidBackPressed() override;  // leads back to what was selected

 protected:
  void Pop() override;

 private:
  UIGameEntity* selected() const;  // none once it has gone
  UIGameEntity* view() const;      // or who is away, when something stands in their place
  UIMonster* monsterView() const;
  const Monster* monster() const;

  void showPreview();
  void fillStats();
  void showMonster(const UIMonster& shown);
  void fillIslands(const UIMonster& shown);

  void RequestNameChange(std::string name);

  // The costume is put on when the menu closes; until then only the picture shows it.
  void OnCostumeValueChange(bool wears);
  void explainCostume();
  void NotificationPopup_NotificationDismissed();
  UIGameEntity* costumeTrunk() const;
  static const Offer& offerFor(const RecipeStatic& costume, const UIGameEntity& trunk);

  bool startingCostumeValue_ = false;

  Ref<Label> objectTitle_, objectDescription_;
  Ref<SpriteWidget> objectSprite_, objectSubsprite_, pencilSprite_;
  Ref<FittedAnimation> objectAnim_;
  Ref<Layout> statPage_, monsterGenes_, islandList_;
  Ref<SceneObject> islandFrame_, statCostume_;
  Ref<Toggle> toggleCostume_;
  Ref<TextInput> nameInput_;
  std::shared_ptr<Template> statTemplate_, monsterGeneTemplate_, islandEntryTemplate_;
  int heightOfOthers_ = 0;  // of the frame, for what is no monster
};

}  // namespace quav
