#include "model/catalogue/islands/island_data_container.h"

namespace quav {

void IslandDataContainer::describe(TypeBuilder<IslandDataContainer>& type) {
  type.fields<&IslandDataContainer::IslandLevelTemplate, &IslandDataContainer::Icon,
              &IslandDataContainer::MidiDataFile, &IslandDataContainer::defaultContext,
              &IslandDataContainer::useCustomMapEntry, &IslandDataContainer::MapIcon,
              &IslandDataContainer::customMapTemplate>();
}

}  // namespace quav
