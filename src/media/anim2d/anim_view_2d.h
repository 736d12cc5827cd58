#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/mesh.h"
#include "media/anim2d/anim_data_2d.h"

namespace quav {

class AnimController2D;

// What makes a material: whatever is drawn with the same shares one.
struct MaterialProperties {
  std::shared_ptr<const Shader> shader;
  std::shared_ptr<Texture> texture, alpha;
  Color color;
  int renderQueue = 0;  // added to the shader's own

  // Colours that nobody could tell apart are the same.
  bool operator==(const MaterialProperties& other) const;
};

// One mesh of all the pictures of an animation, a quad each, the deepest first. Neighbours of one material
// share a submesh.
class AnimView2D {
 public:
  void Init(const AnimController2D& controller);
  // Follows the controller's current values.
  void PrepareForRender(const AnimController2D& controller);

  const std::shared_ptr<quav::Mesh>& Mesh() const { return mesh_; }
  const std::vector<MaterialProperties>& Materials() const { return materials_; }  // of each submesh

 private:
  struct Quad {
    int nodeIdx;
    int depth;
    MaterialProperties material;
  };
  void SetupMesh(const std::vector<Quad>& quads);

  std::shared_ptr<quav::Mesh> mesh_;
  std::vector<int> nodes_;  // of each quad
  std::vector<MaterialProperties> materials_;
};

}  // namespace quav
