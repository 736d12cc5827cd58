#pragma once

#include <memory>
#include <string>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace quav {

// Finds the object whose visible pixel is under a finger: draws all that can be picked once more, small and
// unseen, each in the colour of its id, and looks at that place. Its object has a camera of its own, which
// never draws by itself.
class SelectPerPixelManager : public Component {
 public:
  static void describe(TypeBuilder<SelectPerPixelManager>& type);

  static void Initialize();                  // forgets the manager
  static SelectPerPixelManager* Instance();  // the scene's, or none
  static bool Exists();                      // whether one has been asked for and lives

  // Under that pixel of the camera's screen, counted from the lower left; the main camera's when none is
  // given.
  SceneObject* SelectObject(Camera* source, float x, float y);

  // Whoever can be picked puts on its colour, and may take it off.
  Event<> OnPickRenderStart, OnPickRenderEnd;

  // --- settings
  std::string ReplacementShaderPlusAlpha = "PickColor";
  bool flipOnY = false;  // y counts from the top

  void OnCreated() override;
};

}  // namespace quav
