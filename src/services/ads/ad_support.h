#pragma once

#include <cstdint>
#include <functional>
#include <set>
#include <string>

#include "engine/scene/routine.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

// Shows advertisements, and says what the player has earned by them. What they are worth is up to whoever
// shows them, or to the server.
class AdSupport : public SingletonBehaviour<AdSupport> {
 public:
  static void describe(TypeBuilder<AdSupport>& type) { type.base<Component>(); }

  enum class Ending { notShown, closed, earned };
  using Finished = std::function<void(Ending)>;
  // Calls once, also when there is nothing to be seen: then the player is told so, if they asked for it.
  void show(const std::string& placement, Finished finished, bool tellsFailure = true);

  // So that it begins at once when it is shown. Only asks once, until the service knows the player anew or
  // somebody says that what it holds may be too old.
  void preload(const std::string& placement);
  void preloadAnew() { preloaded_.clear(); }

  // --- what the service says of a placement; 0 when it says nothing
  std::int64_t GetFrequencyExpiryTime(const std::string& placement) const;  // from when on it may show again
  std::int64_t GetCappingExpiryTime(const std::string& placement) const;    // and when it has shown too often
  std::int32_t GetCappingLimit(const std::string& placement) const;         // how often that is
  std::int32_t GetCappingViews(const std::string& placement) const;         // how often it has been

  void OnCreated() override;

 private:
  Routine<> play(std::string placement, Finished finished, bool tellsFailure);
  bool needsNoReward() const { return shown_ - rewarded_ > 2; }
  void sendReport(const std::string& event, const std::string& key, const std::string& data);

  std::int64_t shown_ = 0, rewarded_ = 0;
  std::set<std::string> preloaded_;
};

}  // namespace quav
