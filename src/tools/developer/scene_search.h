#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

namespace quav {

// What a developer can look for in the running scene, and who there has to do with it.
enum class Subject { pictures, materials, sounds, classes };
constexpr auto enumNames(Subject) { return std::array{"pictures", "materials", "sounds", "classes"}; }

struct Found {
  std::string name;  // the path of an asset, or a component class
  std::vector<Ref<SceneObject>> users;
};

// By name, upper or lower case alike; a material is also found by its texture. What is loaded and used by
// nobody is there too. Objects below `except` do not count.
std::vector<Found> searchScene(Scene& scene, Subject subject, std::string_view filter,
                               const SceneObject* except = nullptr);

// All loaded textures, a line each: "texture", number, width, height, format, name, bytes for a pixel.
std::string listTextures(Scene& scene);

}  // namespace quav
