#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/scene/routine.h"
#include "menus/store/shop_items.h"
#include "ui/core/menu_script.h"

namespace quav {

class BladeEntryGameEntity;
class BladeInfoScreenScript;
class CategoryTab;
class LongList;
class TweenPosition;

// The shop: monsters, structures and decorations for the island that is shown. They are dragged out of the
// list and onto the island, where they are paid for when they have found their place. A tap shows the
// details.
class BladeMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<BladeMenuScript>& type);

  void Init() override;  // with what the player looked at last
  void InitToType(EntityType category);
  void FocusEntity(std::int32_t entityId);  // the same, with that entry and its details in view

  EntityType ActiveCategory() const { return activeCategory_; }
  Event<> CategoryChanged;                                 // another one is listed
  BladeEntryGameEntity* FindEntry(std::int32_t entityId);  // brings it into view; none when it is not listed
  std::vector<BladeEntryGameEntity*> entries() const;      // that are in view

  void ShowInfo(const EntityStatic& entry);
  void HideInfo();

  // --- shortcuts to the store for currencies
  void ShowCoinIAP();
  void ShowDiamondIAP();

  Ref<CategoryTab> monsterTab, structureTab, decorationTab;
  Ref<BladeInfoScreenScript> bladeInfoScreen;

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  void Pop() override;

 private:
  void select(EntityType category);
  void populate();
  void refresh();
  void findItems();
  void fill(SceneObject& row, int index);
  void listen(BladeEntryGameEntity& entry);
  void open(EntityType category);
  Routine<> focus(std::int32_t entityId);
  int indexOf(std::int32_t entityId) const;  // -1 when it is not listed

  Ref<LongList> table_;
  Ref<SceneObject> reparentTarget_;  // of what is being dragged
  Ref<TweenPosition> freeCurrencyTween_;
  std::vector<Ref<CategoryTab>> tabs_;

  EntityType activeCategory_ = EntityType::MONSTER;
  std::vector<ShopItem> items_;
  std::map<std::int32_t, int> owned_;  // monsters of this island, by their kind
  bool isHolding_ = false;             // something out of the list
  bool isStale_ = false;               // since then
};

}  // namespace quav
