#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/math.h"
#include "engine/scene/routine.h"
#include "engine/ui/pointer_listener.h"
#include "ui/entries/entity_static_representation.h"

namespace quav {

class EntityStatic;
class Label;
class Layout;
class MonsterGene;
class SpriteWidget;
class Template;

// Picture, name and description of a catalogue entry.
class EntityStaticInfoWidget : public Component {
 public:
  static void describe(TypeBuilder<EntityStaticInfoWidget>& type);
  void Init(const EntityStatic& entity);

 private:
  Ref<SpriteWidget> itemIcon_;
  Ref<Label> itemName_, itemDesc_;
};

// Shows these beside the finger that rests on an entry, for as long as it does. A template may name info
// popups that tell more about what it lists.
class DisplayEntityStaticInfo : public Component, public PointerListener {
 public:
  enum class Alignment { LEFT, RIGHT };  // of the finger

  static void describe(TypeBuilder<DisplayEntityStaticInfo>& type);

  void OnStarted() override;
  void OnPressed(const PointerEvent& event) override;
  void OnReleased(const PointerEvent&) override { DestroyPopUp(); }  // also when a list begins to move
  void OnDeactivated() override { DestroyPopUp(); }

 private:
  Routine<> ShowOnDelay(const EntityStatic& entity, Vec2 finger);
  SceneObject* makePopup(const EntityStatic& entity, SceneObject& parent) const;
  void DestroyPopUp();

  Alignment alignment_ = Alignment::RIGHT;
  Ref<EntityStaticRepresentation> entityStaticRepresentation_;  // its own unless set
  std::shared_ptr<Template> monsterPopup_, purchasablePopup_, ingredientPopup_;
  Ref<SceneObject> popup_;
};
constexpr auto enumNames(DisplayEntityStaticInfo::Alignment) { return std::array{"LEFT", "RIGHT"}; }

// One of the genes that a monster is made of.
class GeneEntryScript : public Component {
 public:
  static void describe(TypeBuilder<GeneEntryScript>& type);
  void Init(const MonsterGene& gene);

 private:
  Ref<SpriteWidget> icon_;
};

// Those that have a picture, in place of what the grid showed before.
void showGenes(const std::vector<const MonsterGene*>& genes, const Template& entry, Layout& grid);

}  // namespace quav
