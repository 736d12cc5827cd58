#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace quav {

// Two switches of whoever works on the game, off until they are set. They last until the program ends.
struct ServerSettings {
  static bool serverEnabled();
  static void setServerEnabled(bool enabled);
  static bool fakeGameCenter();
  static void setFakeGameCenter(bool fake);
};

// Takes its object away where a device is not to have it.
class QualityControl final : public Component {
 public:
  static void describe(TypeBuilder<QualityControl>& type);
  void OnCreated() override;

 private:
  bool AndroidEnabled_ = false, PCEnabled_ = false, MacEnabled_ = false;
};

// Tells in the log whether the library "VykNative" answers.
class VykNativeTest final : public Component {
 public:
  static void describe(TypeBuilder<VykNativeTest>& type) { type.base<Component>(); }
  void OnStarted() override;
};

}  // namespace quav
