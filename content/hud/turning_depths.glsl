uniform sampler2D _Mask;

// Turns once in forty seconds, and the mask stands still.
vec4 shade() {
  float turn = _Time * 0.157;
  vec2 away = _uv - 0.5;
  vec2 turned = vec2(away.x * cos(turn) - away.y * sin(turn), away.x * sin(turn) + away.y * cos(turn));
  return mainTexture(turned + 0.5) * _tint * texture(_Mask, _uv).a;
}
