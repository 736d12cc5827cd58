#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class DraggableUIElement;
class Layout;
class ScrollView;
class Template;
class UIEntityEntry;

// Items of the player to tap or to drag elsewhere, in a grid that scrolls. `ui/inventory_panel` is one.
class InventoryPanelScript : public Component {
 public:
  struct FilterArgs {
    bool filterOrder = false;    // what monsters and the airship may ask for
    bool filterVisible = false;  // what the vault shows
    bool filterCount = false;    // what there is any of
    bool filterRecipe = false;   // what is made of something
  };

  static void describe(TypeBuilder<InventoryPanelScript>& type);

  // Fills it with what passes: of the player's inventory, as it is each time, or of these items. The routine
  // runs on the panel, or on the executor while the panel is still hidden.
  void Init(FilterArgs filter, std::optional<InventoryEntityList> items = {}, Component* executor = nullptr);
  void SetReparentTarget(SceneObject* target);  // where a lifted picture hangs
  void RefreshEntry(std::int32_t databaseId);   // the player has more or less of it now
  bool isFilling() const { return filling_.running(); }

  Event<const EntityStatic*> OnSelection;
  Event<const EntityStatic*, std::int64_t, DraggableUIElement&> OnItemGrabbed, OnItemDropped;

  Ref<Layout> InventoryGrid;
  std::map<std::int32_t, Ref<UIEntityEntry>> InventoryEntryLookup;  // by item

 protected:
  // Empties the panel and fills it anew. Who has several grids overrides it, and uses what follows.
  virtual Routine<> PopulateInventoryCo();
  void CleanUp();
  void SetLoadingInProgress(bool loading);  // hides the lists meanwhile
  InventoryEntityList shownItems() const;
  UIEntityEntry& CreateInventoryEntry(const InventoryEntity& item, Layout& parent);

 private:
  bool passes(const InventoryEntity& item) const;

  std::shared_ptr<Template> entry_;
  Ref<ScrollView> scrollView_;
  Ref<SceneObject> loadingSpinner_, reparentTarget_;
  std::vector<Ref<SceneObject>> hideWhileLoading_;

  FilterArgs filter_;
  std::optional<InventoryEntityList> items_;
  Ref<Component> executor_;
  RoutineHandle filling_;
};

}  // namespace quav
