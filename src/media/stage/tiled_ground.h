#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace quav {

class Sprite;

// Lies in tiles around its object, on the ground, in a pattern of rows: "sgs" is sand, grass, sand.
class TiledGround : public Component {
 public:
  static void describe(TypeBuilder<TiledGround>& type);
  void OnCreated() override;

 private:
  std::string letters_;  // one for each sprite
  std::vector<std::shared_ptr<Sprite>> sprites_;
  std::vector<std::string> rows_;  // from the back to the front; a space is no tile
};

}  // namespace quav
