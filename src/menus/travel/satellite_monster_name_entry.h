#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"
#include "model/catalogue/entities/chromatic_color.h"

namespace quav {

class Label;
class Layout;
class MonsterStatic;
class SpriteWidget;
class Template;

// Somebody who can live on an island. Whom the player has never had there is a dark shape without a name.
class SatelliteMonsterNameEntry final : public Component {
 public:
  static void describe(TypeBuilder<SatelliteMonsterNameEntry>& type);

  void Init(const MonsterStatic& shown, bool owned, std::int32_t island, std::vector<ChromaticColor> colours);
  void DisplayInfo();
  void OnDestroyed() override;

 private:
  void lock(const MonsterStatic& shown);

  const MonsterStatic* monster_ = nullptr;  // for a family of colours, one that the player has
  std::int32_t islandId_ = -1;
  std::vector<ChromaticColor> ownedChromatics_;
  bool locked_ = false;

  Ref<Label> monsterName_;
  Ref<SpriteWidget> monsterImage_;
  Ref<Layout> geneGrid_, chromaticButtonGrid_;
  std::shared_ptr<Template> geneTemplate_, chromaticButtonTemplate_;
};

}  // namespace quav
