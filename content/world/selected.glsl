#pragma tag SelectPerPixel
#pragma default _Fade 1
uniform vec4 _Color;
uniform float _Fade;
uniform float _TimeOffset;

// Glows softly, as the pulse says.
vec4 shade() {
  vec4 color = mainTexture(_uv) * multiplied(_color * _Color);
  return vec4(mix(color.rgb, vec3(color.a), 0.18 * _Fade), color.a);
}
