#pragma tag SelectPerPixel
#pragma default _Fade 1
uniform float _Fade;

// Glows softly, as the pulse says.
vec4 shade() {
  vec4 color = mainTexture(_uv) * _tint;
  return vec4(min(color.rgb * (1.0 + 0.16 * _Fade) + 0.03 * _Fade * color.a, vec3(color.a)), color.a);
}
