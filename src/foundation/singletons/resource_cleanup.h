#pragma once

#include "engine/scene/routine.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

// Lets go of the assets that nobody uses any more, a while after somebody says that there may be some.
class ResourceCleanup : public SingletonBehaviour<ResourceCleanup> {
 public:
  // Requests that come meanwhile are served by the same cleanup.
  void cleanup() {
    if (!cleaning_.running()) cleaning_ = startRoutine(clean());
  }
  void touch();

  // For menus and rows that leave, whose pictures may have been the last users of much. Makes no instance.
  static void afterPictures() {
    if (Exists()) Instance()->cleanup();
  }

 private:
  Routine<> clean();

  RoutineHandle cleaning_;
};

}  // namespace quav
