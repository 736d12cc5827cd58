#pragma once

#include <memory>
#include <vector>

#include "model/player/entities/inventory_entity.h"
#include "ui/core/menu_script.h"

namespace quav {

class EntityStatic;
class EntityStaticInfoWidget;
class Layout;
class ProgressBar;
class ScrollView;
class Template;
class VaultEntryScript;

// Everything that the player keeps in the vault: what stacks, a tile for each stack, and below it the rest. A
// tile that is tapped is described, and the player can part with it or have a larger vault; the context bar
// offers both.
class VaultMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<VaultMenuScript>& type);
  void Init() override;

  void DestroySelectedItem();  // for coins, and after asking how many

 private:
  void populate();
  void addTiles(const InventoryEntity& item);
  void select(VaultEntryScript* tile);
  void sell(const EntityStatic& item, int count);
  void UpdateItemCount();

  std::shared_ptr<Template> entryTemplate_;
  std::vector<Color> colors_;  // of the bar, by the room that is left
  Ref<Layout> stackableItemGrid_, nonStackableItemGrid_, table_;
  Ref<ScrollView> vaultScrollView_;
  Ref<ProgressBar> capacityProgressBar_;
  Ref<Label> capacityLabel_;
  Ref<SceneObject> stackableLabel_;
  Ref<EntityStaticInfoWidget> info_;
  Ref<SceneObject> hint_;  // in its place while nothing is selected

  Ref<VaultEntryScript> selectedEntry_;
};

}  // namespace quav
