#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace quav {

// Something outside the scene that starts afresh with every game reset. It is forgotten when it ends.
class IResettable {
 public:
  IResettable() = default;
  IResettable(const IResettable&) {}  // who copies one registers the copy
  IResettable& operator=(const IResettable&) { return *this; }
  virtual ~IResettable();

  virtual void OnReset() = 0;
};

// The game reset: back to an empty scene, without any single instance, and to the first scene again.
class ResetHelper {
 public:
  static constexpr std::string_view RESET = "KQ.Reset";

  // Calls back when the next scene stands. Refused while a reset goes on.
  static void Reset(const std::string& emptyScene, const std::string& nextScene,
                    std::function<void()> completeCallback = {});
  static bool IsResetting();

  // For the next reset only: what it makes anew registers again.
  static void Register(IResettable& resettable);
};

}  // namespace quav
