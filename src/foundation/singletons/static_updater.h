#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/component.h"

namespace quav {

// Calls code once a frame that is no component itself. Lasts until the program quits.
class StaticUpdater : public Component {
 public:
  using StaticUpdate = std::function<void()>;

  // In the order added. One that is added in a call is called in the same frame; when one takes itself out,
  // the next one waits for the next frame.
  static void Add(std::string name, StaticUpdate callback);
  // The first of that name.
  static void Remove(std::string_view name);

  void OnFrame() override;
  void OnAppQuitting() override;

 private:
  std::vector<std::pair<std::string, StaticUpdate>> updaters_;
};

}  // namespace quav
