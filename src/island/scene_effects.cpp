#include "island/scene_effects.h"

#include "engine/graphics/renderers/particle_system.h"
#include "engine/graphics/shaders/material.h"
#include "engine/scene/template.h"

namespace quav {

void PlayParticleSystem::describe(TypeBuilder<PlayParticleSystem>& type) {
  type.base<Component>();
  type.fields<&PlayParticleSystem::particleSystem_, &PlayParticleSystem::particleSystemB_>();
  type.operation("Play", &PlayParticleSystem::Play);
  type.operation("PlayB", &PlayParticleSystem::PlayB);
}

void PlayParticleSystem::OnCreated() {
  if (!particleSystem_) particleSystem_ = object().get<ParticleSystem>();
}
void PlayParticleSystem::Play() {
  if (particleSystem_) particleSystem_->play();
}
void PlayParticleSystem::PlayB() {
  if (particleSystemB_) particleSystemB_->play();
}

void CameraLensEffect::describe(TypeBuilder<CameraLensEffect>& type) {
  type.base<Component>();
  type.fields<&CameraLensEffect::cameraLensShader_, &CameraLensEffect::lensDiameter,
              &CameraLensEffect::fadeDiameter, &CameraLensEffect::lensBlockingColor>();
}

void CameraLensEffect::OnCreated() {
  material_ =
      std::make_shared<Material>(cameraLensShader_ ? cameraLensShader_ : Shader::builtIn("CameraLens"));
  if (auto* camera = object().get<Camera>()) camera->effect = material_;
  OnLateFrame();
}

void CameraLensEffect::OnLateFrame() {
  material_->set("_LensDiameter", lensDiameter);
  material_->set("_FadeDiameter", fadeDiameter);
  material_->set("_LensBlockingColor", lensBlockingColor);
}

void Brindlewump::CameraSettings::describe(TypeBuilder<CameraSettings>& type) {
  type.base<Component>();
  type.field("depthTextureMode", &CameraSettings::DepthTextureMode, &CameraSettings::setDepthTextureMode);
}

void Brindlewump::CameraSettings::OnActivated() {
  camera_ = object().get<Camera>();
  setDepthTextureMode(depthTextureMode_);
}

void Brindlewump::CameraSettings::setDepthTextureMode(Camera::DepthTextureMode mode) {
  depthTextureMode_ = mode;
  if (camera_) camera_->depthTextureMode = mode;
}

void DevelopmentOnly::OnCreated() { object().destroy(); }

}  // namespace quav
