// What is far away fades into the sky.
uniform sampler2D _CameraDepthTexture;

vec4 shade() {
  const float nearPlane = 0.3;
  vec2 depth = texture(_CameraDepthTexture, _uv).rg;
  float away = nearPlane / max(1.0 - depth.r - depth.g / 255.0, 0.001);
  return mix(mainTexture(_uv), vec4(0.56, 0.83, 0.91, 1.0), 0.7 * smoothstep(12.0, 22.0, away));
}
