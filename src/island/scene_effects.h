#pragma once

#include <memory>

#include "engine/graphics/camera.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class Material;
class ParticleSystem;
class Shader;

// Lets animations and buttons of the content set off particles.
class PlayParticleSystem : public Component {
 public:
  static void describe(TypeBuilder<PlayParticleSystem>& type);

  void Play();
  void PlayB();
  void OnCreated() override;

 private:
  Ref<ParticleSystem> particleSystem_, particleSystemB_;  // the first is that of the object unless set
};

// Shows what the camera beside it sees as through a round lens. Diameters count in heights of the picture.
class CameraLensEffect : public Component {
 public:
  static void describe(TypeBuilder<CameraLensEffect>& type);

  float lensDiameter = 1, fadeDiameter = 1.1f;
  Color lensBlockingColor{0, 0, 0, 1};

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  std::shared_ptr<Shader> cameraLensShader_;  // the built-in one unless set
  std::shared_ptr<Material> material_;
};

namespace Brindlewump {

// What the camera beside it gives to its effect.
class CameraSettings : public Component {
 public:
  static void describe(TypeBuilder<CameraSettings>& type);

  Camera::DepthTextureMode DepthTextureMode() const { return depthTextureMode_; }
  void setDepthTextureMode(Camera::DepthTextureMode mode);
  void OnActivated() override;

 private:
  Camera::DepthTextureMode depthTextureMode_ = Camera::DepthTextureMode::Depth;
  Ref<Camera> camera_;
};

}  // namespace Brindlewump

// What carries it helps those who make the content, and is never seen in the game.
class DevelopmentOnly : public Component {
 public:
  static void describe(TypeBuilder<DevelopmentOnly>& type) { type.base<Component>(); }
  void OnCreated() override;
};

}  // namespace quav
