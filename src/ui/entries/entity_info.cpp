#include "ui/entries/entity_info.h"

#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/info_popup.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

// --- EntityStaticInfoWidget

void EntityStaticInfoWidget::describe(TypeBuilder<EntityStaticInfoWidget>& type) {
  type.base<Component>();
  type.needs<&EntityStaticInfoWidget::itemIcon_, &EntityStaticInfoWidget::itemName_,
             &EntityStaticInfoWidget::itemDesc_>();
}

void EntityStaticInfoWidget::Init(const EntityStatic& entity) {
  showPicture(*itemIcon_, entity);
  ApplyProperties(entity.fontProperties, *itemName_);
  itemName_->setText(nameOf(entity));
  itemDesc_->setText(VykLocalization::getString(entity.description));
}

// --- DisplayEntityStaticInfo

void DisplayEntityStaticInfo::describe(TypeBuilder<DisplayEntityStaticInfo>& type) {
  type.base<Component>();
  using Display = DisplayEntityStaticInfo;
  type.fields<&Display::alignment_, &Display::entityStaticRepresentation_, &Display::monsterPopup_,
              &Display::purchasablePopup_, &Display::ingredientPopup_>();
}

// Hearing drags itself, it would keep them from the list.
void DisplayEntityStaticInfo::OnStarted() {
  if (auto* carried = object().get<DraggableUIElement>())
    carried->ElementDragged.subscribe(this, [this](const auto&...) { DestroyPopUp(); });
}

void DisplayEntityStaticInfo::OnPressed(const PointerEvent& event) {
  const auto* shown = entityStaticRepresentation_ ? entityStaticRepresentation_.get()
                                                  : object().get<EntityStaticRepresentation>();
  const auto manager = UIManager::Instance();
  if (popup_ || !shown || !shown->entityStatic || !manager || !manager->frontPopupRoot) return;
  stopRoutines();
  startRoutine(ShowOnDelay(*shown->entityStatic, event.positionOn(*manager->frontPopupRoot)));
}

Routine<> DisplayEntityStaticInfo::ShowOnDelay(const EntityStatic& entity, Vec2 finger) {
  co_await seconds(0.35);
  const auto manager = UIManager::Instance();
  popup_ = makePopup(entity, *manager->frontPopupRoot);
  if (!popup_) co_return;

  constexpr float besideFinger = 100;
  const Rect room = manager->frontPopupBoundsWidget->boundsIn(*manager->frontPopupRoot);
  const Vec2 size(popup_->require<Widget>().size());
  const float aside = size.x / 2 + besideFinger;
  const Vec2 place = finger + Vec2(alignment_ == Alignment::LEFT ? -aside : aside, 0);
  popup_->transform().setPosition(Vec3(keptWithin(room, size, place), 0));
}

SceneObject* DisplayEntityStaticInfo::makePopup(const EntityStatic& entity, SceneObject& parent) const {
  const EntityType type = entity.getType();
  const bool isPlaced = isStructure(type) || type == EntityType::DECORATION;
  const auto& own = type == EntityType::MONSTER ? monsterPopup_
                    : isPlaced                  ? purchasablePopup_
                                                : ingredientPopup_;
  if (own) {
    SceneObject& popup = own->copy(scene(), &parent);
    popup.require<InfoPopup>().DisplayEntity(entity);
    return &popup;
  }
  SceneObject* popup = HudPort::current().makeItemInfo(parent);
  if (popup) popup->require<EntityStaticInfoWidget>().Init(entity);
  return popup;
}

void DisplayEntityStaticInfo::DestroyPopUp() {
  stopRoutines();
  if (popup_) popup_->destroy();
  popup_ = nullptr;
}

// --- GeneEntryScript

void GeneEntryScript::describe(TypeBuilder<GeneEntryScript>& type) {
  type.base<Component>();
  type.needs<&GeneEntryScript::icon_>();
}

void GeneEntryScript::Init(const MonsterGene& gene) { showPicture(*icon_, gene.IconRef); }

void showGenes(const std::vector<const MonsterGene*>& genes, const Template& entry, Layout& grid) {
  std::size_t shown = 0;
  for (const MonsterGene* gene : genes) {
    if (gene->IconRef.isNull()) continue;
    const auto entries = grid.object().children();
    SceneObject& object = shown < entries.size() ? *entries[shown] : entry.copy(grid.scene(), &grid.object());
    object.setActive(true);
    object.require<GeneEntryScript>().Init(*gene);
    ++shown;
  }
  for (SceneObject* spare : grid.object().children().subspan(shown)) spare->setActive(false);
  grid.reposition();
}

}  // namespace quav
