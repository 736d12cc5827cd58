#pragma once

#include "engine/math.h"

namespace quav {

class Scene;

constexpr float GLOBAL_RENDER_SCALE = 0.02f;  // units of the scene for each pixel of an animation
constexpr float GLOBAL_TARGET_SCALE = 0.5f;   // of every picture, on top of its node's own

// How an object stands that faces the main camera.
Quat facingCamera(const Scene& scene);

}  // namespace quav
