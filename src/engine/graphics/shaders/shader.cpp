#include "engine/graphics/shaders/shader.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <sstream>

#include "base/containers.h"
#include "engine/graphics/shaders/shader_program.h"

namespace quav {
namespace {

// The third word of each "uniform type name;".
std::vector<std::string> declaredProperties(std::string_view source) {
  std::vector<std::string> names{"_MainTex", "_MainTex_ST", "_Color"};
  int wordsLeft = 0;
  for (std::size_t i = 0; i < source.size();) {
    const auto isWord = [](unsigned char c) { return std::isalnum(c) || c == '_'; };
    if (!isWord(source[i])) {
      ++i;
      continue;
    }
    const std::size_t start = i;
    while (i < source.size() && isWord(source[i])) ++i;
    const std::string_view word = source.substr(start, i - start);
    if (word == "uniform") {
      wordsLeft = 2;
    } else if (wordsLeft > 0 && word != "highp" && word != "mediump" && word != "lowp" && --wordsLeft == 0) {
      names.emplace_back(word);
    }
  }
  return names;
}

}  // namespace

Shader::Shader(std::string name, std::string source, Options options)
    : source_(std::move(source)), options_(std::move(options)), properties_(declaredProperties(source_)) {
  setName(std::move(name));
  if (!options_.defaults.find("_Color")) options_.defaults.set("_Color", Color());
  if (!options_.defaults.find("_MainTex_ST")) options_.defaults.set("_MainTex_ST", Vec4(1, 1, 0, 0));
}

Shader::~Shader() = default;

std::shared_ptr<Shader> Shader::read(std::string name, std::string source) {
  Options options;
  std::istringstream lines(source);
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    std::istringstream words(line);
    std::string pragma, setting, value;
    if (!(words >> pragma) || pragma != "#pragma") continue;
    words >> setting >> value;
    std::vector<float> numbers;
    for (float one; words >> one;) numbers.push_back(one);
    if (setting == "surface" && (value == "solid" || value == "transparent")) {
      options.surface = value == "solid" ? Surface::solid : Surface::transparent;
    } else if (setting == "tag" && !value.empty()) {
      options.tags.push_back(value);
    } else if (setting == "default" && numbers.size() == 1) {
      options.defaults.set(value, numbers[0]);
    } else if (setting == "default" && numbers.size() == 4) {
      options.defaults.set(value, Vec4(numbers[0], numbers[1], numbers[2], numbers[3]));
    } else {
      throw FormatError(fmt::format("line {}: no such shader option: {}", number, line));
    }
  }
  return std::make_shared<Shader>(std::move(name), std::move(source), std::move(options));
}

bool Shader::hasTag(std::string_view tag) const { return contains(options_.tags, tag); }

bool Shader::hasProperty(std::string_view name) const { return contains(properties_, name); }

const ShaderProgram& Shader::program(bool clipped) const {
  auto& program = programs_[clipped];
  if (!program) program = std::make_unique<ShaderProgram>(*this, clipped);
  return *program;
}

}  // namespace quav
