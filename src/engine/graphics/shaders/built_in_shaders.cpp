#include "engine/graphics/shaders/shader.h"

namespace quav {
namespace {

// Pictures, tinted by the colour of their vertices and of their material.
constexpr auto sprite = R"(
vec4 shade() { return mainTexture(_uv) * _tint; }
)";

// Adds its light to what is behind it.
constexpr auto glow = R"(
vec4 shade() { return vec4((mainTexture(_uv) * _tint).rgb, 0.0); }
)";

// The opacity comes from the brightness of a second picture.
constexpr auto alphaMask = R"(
uniform sampler2D _Alpha;
vec4 shade() { return mainTexture(_uv) * _tint * texture(_Alpha, _uv).r; }
)";

constexpr auto solid = R"(
vec4 shade() { return vec4(mainTexture(_uv).rgb * clamp(_color * _Color, 0.0, 1.0).rgb, 1.0); }
)";

constexpr auto grey = R"(
vec4 shade() {
  vec4 color = mainTexture(_uv) * _tint;
  return vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
}
)";

// Every visible pixel in one colour, by which its object is known again.
constexpr auto pickColor = R"(
uniform vec4 _PickColor;
vec4 shade() {
  if (mainTexture(_uv).a * _color.a < 0.3) discard;
  return vec4(_PickColor.rgb, 1.0);
}
)";

// How far away every visible pixel is; see Camera::depthTextureMode.
constexpr auto cameraDepth = R"(
vec4 shade() {
  if (mainTexture(_uv).a * _color.a < 0.3) discard;
  float steps = min(gl_FragCoord.z, 0.9999) * 255.0;
  return vec4(floor(steps) / 255.0, fract(steps), 0.0, 1.0);
}
)";

constexpr auto fadeTransition = R"(
uniform float _Progress;
vec4 shade() {
  vec4 old = mainTexture(_uv);
  return mix(old, vec4(_Color.rgb, 1.0), _Progress * _Color.a);
}
)";

// Rings run outwards over the old picture, which clears from the middle.
constexpr auto rippleTransition = R"(
uniform float _Progress;
uniform float _Aspect;
vec4 shade() {
  vec2 away = (_uv - 0.5) * vec2(_Aspect, 1.0);
  float reach = length(vec2(_Aspect, 1.0)) * 0.5;
  float from = length(away) / reach;
  float front = _Progress * 1.35 - 0.35;
  float wave = sin((from - front) * 40.0) * smoothstep(0.35, 0.0, abs(from - front - 0.1)) * min(_Progress * 8.0, 1.0);
  vec2 shift = away / max(length(away), 0.001) * wave * 0.02;
  float left = smoothstep(front, front + 0.3, from);
  return (mainTexture(_uv + shift) + vec4(vec3(max(wave, 0.0) * 0.12), 0.0)) * left;
}
)";

// The picture as through a round lens in its middle. Diameters count in heights of the picture.
constexpr auto cameraLens = R"(
uniform float _LensDiameter;
uniform float _FadeDiameter;
uniform vec4 _LensBlockingColor;
vec4 shade() {
  float aspect = abs(dFdy(_uv.y) / dFdx(_uv.x));
  float across = 2.0 * length((_uv - 0.5) * vec2(aspect, 1.0));
  float blocked = smoothstep(_LensDiameter, max(_FadeDiameter, _LensDiameter + 0.001), across);
  return mix(mainTexture(_uv), vec4(_LensBlockingColor.rgb, 1.0), blocked * _LensBlockingColor.a);
}
)";

using Options = Shader::Options;
using Surface = Shader::Surface;

std::vector<std::shared_ptr<Shader>> makeAll() {
  const std::vector<std::string> pickable{"SelectPerPixel"};
  const auto make = [](const char* name, const char* source, Options options = {}) {
    return std::make_shared<Shader>(name, source, std::move(options));
  };
  return {
      make("Sprites/Default", sprite),
      make("Sprites/Pickable", sprite, {.tags = pickable}),
      make("Sprites/AlphaMask", alphaMask),
      make("Sprites/Glow", glow),
      make("Sprites/Grey", grey),
      make("Solid", solid, {.surface = Surface::solid}),
      make("Anim2D/Normal", sprite, {.tags = pickable}),
      make("PickColor", pickColor, {.surface = Surface::solid}),
      make("CameraDepth", cameraDepth, {.surface = Surface::solid}),
      make("FadeTransition", fadeTransition, {.defaults = {{"_Color", Color{0, 0, 0, 1}}}}),
      make("IslandTransitionRipple", rippleTransition, {.defaults = {{"_Aspect", 1.0f}}}),
      make("CameraLens", cameraLens),
  };
}

}  // namespace

std::shared_ptr<Shader> Shader::builtIn(std::string_view name) {
  static const auto all = makeAll();
  for (const auto& shader : all) {
    if (shader->name() == name) return shader;
  }
  return nullptr;
}

std::shared_ptr<const Shader> Shader::named(std::string_view name) {
  if (auto found = builtIn(name)) return found;
  throw NotFoundError("no such shader: " + std::string(name));
}

}  // namespace quav
