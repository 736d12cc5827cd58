#include "client/client_types.h"

#include "client/accounts/gc_manager.h"
#include "client/game_server_state.h"
#include "client/sign_in/auth_client_plugin.h"
#include "client/sign_in/connection_status_relay.h"
#include "engine/scene/component_types.h"

namespace quav {

void registerClientTypes(ComponentTypes& types) {
  GameServerState::install();  // the rules ask for it as soon as content is read
  types.add<ConnectionStatusRelay>();
  types.add<GCManager>();
  types.add<LoadingCircle>();
  types.add<SystemEvents>();
}

}  // namespace quav
