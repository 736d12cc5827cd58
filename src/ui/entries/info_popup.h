#pragma once

#include <memory>

#include "engine/scene/scene_object.h"

namespace quav {

class EntityStatic;
class Label;
class Layout;
class SpriteWidget;
class Template;

// What a catalogue entry is, in a few words: how it looks, what it is called, and whatever else its template
// has a place for.
class InfoPopup final : public Component {
 public:
  static void describe(TypeBuilder<InfoPopup>& type);
  void DisplayEntity(const EntityStatic& entity);

 private:
  void showPrice(const EntityStatic& entity);
  void showMonster(const EntityStatic& entity);

  Ref<SpriteWidget> entitySprite_;
  Ref<Label> entityName_, entityDescription_;
  Ref<SpriteWidget> currencySprite_;  // of what can be bought
  Ref<Label> currencyAmount_;
  Ref<Label> bedsLabel_;  // that a monster takes
  Ref<Layout> geneGrid_;
  std::shared_ptr<Template> geneTemplate_;
};

}  // namespace quav
