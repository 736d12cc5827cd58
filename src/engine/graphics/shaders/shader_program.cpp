#include "engine/graphics/shaders/shader_program.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "base/log.h"

namespace quav {
namespace {

constexpr auto glslVersion = "#version 300 es\n", clippedStart = "#define CLIPPED\n";

constexpr auto vertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform mat4 _ViewProjection;
uniform vec4 _MainTex_ST;
uniform vec4 _Color;
out highp vec3 _world;
out highp vec2 _uv;
out mediump vec4 _color;
out mediump vec4 _tint;
#ifdef CLIPPED
uniform mat4 _ClipToPanel[4];
out highp vec2 _onPanel;
#endif
void main() {
#ifdef CLIPPED
  _onPanel = (_ClipToPanel[0] * vec4(position, 1.0)).xy;
#endif
  gl_Position = _ViewProjection * vec4(position, 1.0);
  _world = position;
  _uv = uv * _MainTex_ST.xy + _MainTex_ST.zw;
  _color = color;
  vec4 tint = clamp(color * _Color, 0.0, 1.0);
  _tint = vec4(tint.rgb * tint.a, tint.a);
}
)";

constexpr auto mipBias = "#define MIP_BIAS , _MipBias\n", noMipBias = "#define MIP_BIAS\n";

constexpr auto fragmentStart = R"(precision highp float;
precision highp sampler2D;
in highp vec3 _world;
in highp vec2 _uv;
in mediump vec4 _color;
in mediump vec4 _tint;
out vec4 _pixel;
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _MipBias;
uniform float _Time;
vec4 mainTexture(vec2 uv) { return texture(_MainTex, uv MIP_BIAS); }
#line 1
)";

constexpr auto plainEnd = R"(
void main() { _pixel = shade(); }
)";

// Hardly any panel is cut off by more than one area, so that only this one's place comes ready for each
// pixel. The colour is worked out before any pixel is discarded: graphics cards compare neighbours to choose
// among the sizes of a picture.
constexpr auto clippedEnd = R"(
in highp vec2 _onPanel;
uniform int _ClipCount;
uniform mat4 _ClipToPanel[4];
uniform vec4 _ClipArea[4];  // its middle, and half its size
uniform vec2 _ClipSharpness[4];
float shownAt(vec2 place, int i) {
  vec2 inside = _ClipArea[i].zw - abs(place - _ClipArea[i].xy);
  if (inside.x < 0.0 || inside.y < 0.0) discard;
  vec2 faded = min(inside * _ClipSharpness[i], 1.0);
  return faded.x * faded.y;
}
void main() {
  vec4 color = shade();
  float shown = shownAt(_onPanel, 0);
  for (int i = 1; i < _ClipCount; ++i) shown *= shownAt((_ClipToPanel[i] * vec4(_world, 1.0)).xy, i);
  _pixel = color * shown;
}
)";

// Attaches one stage, and says whether it could be translated.
bool attach(unsigned program, unsigned stage, const std::string& source, const std::string& name) {
  const unsigned shader = glCreateShader(stage);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int isGood = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
  if (!isGood) {
    char reason[1024] = "";
    glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
    Log::error("the shader {} does not compile: {}", name, reason);
  }
  glAttachShader(program, shader);
  glDeleteShader(shader);  // goes with the program
  return isGood;
}

}  // namespace

ShaderProgram::ShaderProgram(const Shader& shader, bool clipped) : shader_(shader), clipped_(clipped) {}

void ShaderProgram::build() const {
  const unsigned program = program_.make();
  uniforms_.clear();
  isGood_ =
      attach(program, GL_VERTEX_SHADER,
             std::string(glslVersion) + (clipped_ ? clippedStart : "") + vertexSource, shader_.name()) &&
      attach(program, GL_FRAGMENT_SHADER,
             std::string(glslVersion) + (hasMipBias_ ? mipBias : noMipBias) + fragmentStart +
                 shader_.source() + (clipped_ ? clippedEnd : plainEnd),
             shader_.name());
  if (!isGood_) return;
  glLinkProgram(program);
  int linked = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &linked);
  if (!linked) {
    isGood_ = false;
    return Log::error("the shader {} does not link", shader_.name());
  }

  glUseProgram(program);
  int count = 0, textures = 0;
  glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
  for (int i = 0; i < count; ++i) {
    char name[256] = "";
    int size = 0;
    unsigned type = 0;
    glGetActiveUniform(program, static_cast<unsigned>(i), sizeof name, nullptr, &size, &type, name);
    const bool isCamera = std::string_view(name) == "_Camera" || std::string_view(name) == "_CameraInv";
    knowsCamera_ |= isCamera;
    if (isCamera || !shader_.hasProperty(name)) continue;  // one of those that every shader has
    const int location = glGetUniformLocation(program, name);
    if (type == GL_SAMPLER_2D) glUniform1i(location, textures);
    uniforms_.push_back({name, location, type, type == GL_SAMPLER_2D ? textures++ : -1});
  }
}

// The renderer's block wins, then what it draws with, then the material, then the shader.
const Property* ShaderProgram::valueOf(const std::string& name, const Look& look) const {
  if (look.properties) {
    if (const Property* own = look.properties->find(name)) return own;
  }
  if (const Property* shared = look.material->values().find(name)) return shared;
  return shader_.defaults().find(name);
}

const Texture* ShaderProgram::textureOf(const std::string& name, const Look& look) const {
  const Property* own = look.properties ? look.properties->find(name) : nullptr;
  if (!own && name == "_MainTex" && look.texture) return look.texture;
  if (!own && look.secondaryTextures) {
    for (const NamedTexture& texture : *look.secondaryTextures) {
      if (texture.name == name) return texture.texture.get();
    }
  }
  const Property* value = valueOf(name, look);
  return value ? value->as<std::shared_ptr<Texture>>().get() : nullptr;  // which the property keeps alive
}

void ShaderProgram::setTexture(const Uniform& uniform, const Look& look) const {
  const Texture* texture = textureOf(uniform.name, look);
  if (!texture || texture->size().x == 0) texture = Texture::white().get();

  glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(uniform.textureUnit));
  texture->bind();
  if (uniform.name == "_MainTex") {
    glUniform1f(glGetUniformLocation(program_.name(), "_MipBias"), texture->mipBias());
  }
}

bool ShaderProgram::use(const Look& look, const Mat4& viewProjection, const Mat4& view, float time) const {
  // Hardly any texture has one, and where there is no graphics card it costs a tenth of all drawing.
  const Texture* texture = hasMipBias_ ? nullptr : textureOf("_MainTex", look);
  if (texture && texture->mipBias() != 0) {
    hasMipBias_ = true;
    build();
  }
  if (!program_) build();
  if (!isGood_) return false;
  const unsigned program = program_.name();
  const auto at = [&](const char* name) { return glGetUniformLocation(program, name); };
  glUseProgram(program);
  glUniformMatrix4fv(at("_ViewProjection"), 1, false, &viewProjection[0][0]);
  glUniform1f(at("_Time"), time);
  if (knowsCamera_) {
    glUniformMatrix4fv(at("_Camera"), 1, false, &view[0][0]);
    glUniformMatrix4fv(at("_CameraInv"), 1, false, &glm::inverse(view)[0][0]);
  }
  if (clipped_) {
    std::array<Mat4, 4> toPanel;
    std::array<Vec4, 4> areas;
    std::array<Vec2, 4> sharpness;
    int count = 0;
    for (const Clip* clip = look.clip; clip && count < 4; clip = clip->outer, ++count) {
      toPanel[count] = clip->toPanel;
      areas[count] = Vec4(clip->area.center(), clip->area.width / 2, clip->area.height / 2);
      sharpness[count] = 1.0f / glm::max(clip->softness, Vec2(0.0001f));
    }
    glUniform1i(at("_ClipCount"), count);
    glUniformMatrix4fv(at("_ClipToPanel"), count, false, &toPanel[0][0][0]);
    glUniform4fv(at("_ClipArea"), count, &areas[0][0]);
    glUniform2fv(at("_ClipSharpness"), count, &sharpness[0][0]);
  }
  for (const Uniform& uniform : uniforms_) {
    if (uniform.textureUnit >= 0) {
      setTexture(uniform, look);
      continue;
    }
    const Property* value = valueOf(uniform.name, look);
    const Vec4 vector = value ? value->as<Vec4>() : Vec4(0);
    switch (uniform.type) {
      case GL_FLOAT:
        glUniform1f(uniform.location, value ? value->as<float>() : 0);
        break;
      case GL_FLOAT_VEC2:
        glUniform2f(uniform.location, vector.x, vector.y);
        break;
      case GL_FLOAT_VEC3:
        glUniform3f(uniform.location, vector.x, vector.y, vector.z);
        break;
      case GL_FLOAT_VEC4:
        glUniform4f(uniform.location, vector.x, vector.y, vector.z, vector.w);
        break;
      case GL_FLOAT_MAT4: {
        const Mat4 matrix = value ? value->as<Mat4>() : Mat4(1);
        glUniformMatrix4fv(uniform.location, 1, false, &matrix[0][0]);
        break;
      }
      default:
        break;
    }
  }
  return true;
}

}  // namespace quav
