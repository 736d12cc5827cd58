#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "engine/graphics/layers.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class Material;
class RenderTarget;
class Shader;

// Looks at the scene along its object's -z, with x to the right and y up.
//
// Screen positions are pixels from the lower left corner of the screen; viewport positions run from (0, 0) to
// (1, 1) over the part of the screen that this camera fills. The z of both is the distance from the camera
// along its view.
class Camera final : public Component {
 public:
  enum class Clear { nothing, depth, color };
  enum class TransparencySort { distance, alongView };
  enum class DepthTextureMode { None, Depth };

  static void describe(TypeBuilder<Camera>& type);

  float depth = 0;             // cameras draw from the lowest to the highest
  LayerMask cullingMask;       // the layers that it sees
  Ref<SceneObject> only;       // a flat user interface: when set, it sees nothing else
  Clear clear = Clear::color;  // what is wiped before it draws
  Color background{0, 0, 0, 1};
  Rect viewport{0, 0, 1, 1};  // its part of the screen
  bool orthographic = false;
  float fieldOfView = 60;      // degrees from bottom to top
  float orthographicSize = 5;  // half the height of what it sees
  // On screens that are narrower, as much is seen from side to side as on one of this form.
  float narrowestAspect = 0;
  float nearPlane = 0.3f, farPlane = 1000;
  float aspect = 0;  // width by height; 0 takes that of the pixels it fills
  // Orthographic ones always sort along the view.
  TransparencySort transparencySort = TransparencySort::distance;
  std::shared_ptr<RenderTarget> target;  // in place of the screen
  // What it has drawn, and all below, is shown through this: the picture comes as "_MainTex".
  std::shared_ptr<Material> effect;
  // With `Depth` the effect also gets how far away everything is, as "_CameraDepthTexture": red and a 255th
  // of green are together 0 at the near plane and 1 at the far one, as in a depth buffer.
  DepthTextureMode depthTextureMode = DepthTextureMode::None;

  void copySettings(const Camera& other);  // its place as well

  // The camera tagged "MainCamera", or none.
  static Camera* main(const Scene& scene);
  // The last to draw what is on that object's layer on the screen, or none.
  static Camera* showing(const SceneObject& object);
  bool sees(const SceneObject& object) const;

  Rect pixelRect() const;
  float actualAspect() const;
  Mat4 viewMatrix() const;
  Mat4 projectionMatrix() const;

  Vec3 worldToViewport(Vec3 world) const;
  Vec3 worldToScreen(Vec3 world) const;
  Vec3 viewportToWorld(Vec3 viewport) const;
  Vec3 screenToWorld(Vec3 screen) const;
  Vec3 viewportToScreen(Vec3 viewport) const;
  Vec3 screenToViewport(Vec3 screen) const;
  Ray viewportToRay(Vec2 viewport) const;
  Ray screenToRay(Vec2 screen) const;

  // Draws now, enabled or not. With a replacement, only things whose shader has the tag are drawn, all with
  // the replacement and their own properties.
  void drawInto(RenderTarget& target, const Shader* replacement = nullptr, std::string_view tag = {});

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  float halfHeight() const;  // of what it sees; with perspective, for each unit of distance
};

constexpr auto enumNames(Camera::Clear) { return std::array{"nothing", "depth", "color"}; }
constexpr auto enumNames(Camera::TransparencySort) { return std::array{"distance", "alongView"}; }
constexpr auto enumNames(Camera::DepthTextureMode) { return std::array{"None", "Depth"}; }

}  // namespace quav
