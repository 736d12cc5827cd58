#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "model/catalogue/entities/chromatic_color.h"
#include "ui/core/menu_script.h"

namespace quav {

class ChromaticButtonEntryScript;
class FittedAnimation;
class Layout;
class MonsterStatic;
class ScrollView;
class Template;

// What a monster is like on an island, in each of its colours that the player has there.
class InfoSatelliteMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<InfoSatelliteMenuScript>& type);

  using MenuScript::Init;
  void Init(const MonsterStatic& monster, std::int32_t island, const std::vector<ChromaticColor>& colours);
  void SwapDisplaySprite(ChromaticColor colour);

 private:
  void show(const MonsterStatic& variant);

  std::int32_t islandId_ = -1;
  const MonsterStatic* selectedEntityStatic_ = nullptr;
  std::vector<const MonsterStatic*> sortedColourRarity_;  // the most common first
  std::map<ChromaticColor, Ref<ChromaticButtonEntryScript>> buttons_;

  Ref<Label> entityName_, entityBeds_, entityDesc_;
  Ref<SceneObject> bedInfoEntry_;
  Ref<ScrollView> scrollView_;
  Ref<FittedAnimation> entityAnim_;
  Ref<Layout> monsterGenes_, chromaticButtonGrid_;
  std::shared_ptr<Template> monsterGeneTemplate_, chromaticButtonTemplate_;
};

}  // namespace quav
