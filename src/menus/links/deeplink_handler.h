#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/scene/routine.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "menus/links/deep_link.h"

namespace quav {

// Takes the player to where a link from outside leads. It is there as soon as the HUD is, and a link waits
// until the player can follow it: the last one, when there are several. What it asks for is no more than what
// they could do by hand, and what costs something they are asked.
class DeeplinkHandler : public SingletonBehaviour<DeeplinkHandler> {
 public:
  static void describe(TypeBuilder<DeeplinkHandler>& type);
  void parseAndHandleUrl(std::string address);

  void OnCreated() override;

 private:
  Routine<> follow(DeepLink link);
  Routine<> showStore(std::string id);
  void showAd(const std::string& placement);
  void purchase(const std::string& id);
  void showSettings(const std::string& category);
  Routine<> showIsland(std::string id, std::optional<std::string> tab);

  int links_ = 0;  // that have arrived
};

}  // namespace quav
