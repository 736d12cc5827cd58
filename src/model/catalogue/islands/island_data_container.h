#pragma once

#include <memory>

#include "base/type.h"
#include "foundation/content/object_ref.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/islands/island_static.h"

namespace quav {

class BytesAsset;

// An island, and how it looks and sounds.
class IslandDataContainer : public DatabaseIDHolder {
 public:
  static void describe(TypeBuilder<IslandDataContainer>& type);

  std::int32_t getDatabaseID() const override { return IslandInfo ? IslandInfo->getDatabaseID() : 0; }
  void setDatabaseID(std::int32_t id) override {
    if (IslandInfo) IslandInfo->setDatabaseID(id);
  }

  std::shared_ptr<IslandStatic> IslandInfo;
  TemplateRef IslandLevelTemplate;
  SpriteRef Icon;
  ObjectRef<BytesAsset> MidiDataFile;             // the island's song
  std::shared_ptr<ContextStatic> defaultContext;  // of the context bar
  bool useCustomMapEntry = false;
  SpriteRef MapIcon;
  TemplateRef customMapTemplate;
};

}  // namespace quav
