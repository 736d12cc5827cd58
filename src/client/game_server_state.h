#pragma once

#include <map>
#include <memory>
#include <set>
#include <vector>

#include "model/rules/game_server_state_base.h"

namespace quav {

// The client's one game: the shared rules, and what the device and the network add to them.
class GameServerState : public GameServerStateBase {
 public:
  // Made on first use and never absent.
  static GameServerState& Instance();
  static bool InstanceExists();
  static void Initialize();  // forgets it; the next use makes another

  int getClientVersion() const override { return clientVersion; }
  int getStaticDataVersion() const override { return staticDataVersion; }
  int getDataFormatVersion() const override { return clientVersion; }
  std::string getClientHash() const override;
  std::optional<std::string> getPlatform() const override { return "android"; }

  // A command of the player, as of now.
  template <class Command, class... Fields>
  std::shared_ptr<Command> command(const Fields&... fields) const {
    auto made = std::make_shared<Command>();
    made->when = getTime();
    if constexpr (sizeof...(fields) > 0) made->fields() = std::tie(fields...);
    return made;
  }

  // The static data has come: its catalogue becomes the current one. Throws when that cannot be built.
  void AllDataReady(int newStaticDataVersion);

  // By island: the originals of the chromatic monsters that the player has seen there.
  std::map<std::int32_t, std::set<std::int32_t>> chromaticsSeen;

  // Rules changed with both versions; these select today's. Content that names its build sets the client's.
  int clientVersion = 17796;
  int staticDataVersion = 17831;

 protected:
  void processGameCommandInternal(ServerCommand& command) override;

 private:
  GameServerState();
};

}  // namespace quav
