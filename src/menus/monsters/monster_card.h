#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace quav {

class Label;
class Layout;
class Monster;
class SpriteWidget;
class Template;

// One of the player's monsters in a menu: its picture, name, kind, level and genes.
class MonsterCard : public Component {
 public:
  static void describe(TypeBuilder<MonsterCard>& type);
  void Show(const Monster& monster);

 protected:
  Ref<SpriteWidget> picture_;
  Ref<Label> monsterLevelLabel_;

 private:
  Ref<Label> monsterName_, monsterSpecies_;
  Ref<Layout> geneGrid_;
  std::shared_ptr<Template> geneTemplate_;
};

}  // namespace quav
