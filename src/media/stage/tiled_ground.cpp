#include "media/stage/tiled_ground.h"

#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene.h"

namespace quav {

void TiledGround::describe(TypeBuilder<TiledGround>& type) {
  type.base<Component>();
  type.fields<&TiledGround::letters_, &TiledGround::sprites_, &TiledGround::rows_>();
}

void TiledGround::OnCreated() {
  for (std::size_t row = 0; row < rows_.size(); ++row) {
    for (std::size_t column = 0; column < rows_[row].size(); ++column) {
      const auto letter = letters_.find(rows_[row][column]);
      if (letter == std::string::npos || letter >= sprites_.size()) continue;
      SceneObject& tile = scene().create("Tile", &object());
      tile.transform().setPosition(
          {static_cast<float>(column) - static_cast<float>(rows_[row].size() - 1) / 2, 0,
           static_cast<float>(row) - static_cast<float>(rows_.size() - 1) / 2});
      tile.transform().setAngles({-90, 0, 0});
      auto& renderer = tile.add<SpriteRenderer>();
      renderer.sprite = sprites_[letter];
      renderer.sortingLayer = SortingLayer::background;
    }
  }
}

}  // namespace quav
