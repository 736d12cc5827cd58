#include "client/client_types.h"

#include "client/sign_in/auth_client_plugin.h"
#include "client/sign_in/connection_status_relay.h"
#include "engine/scene/component_types.h"

namespace quav {

void registerClientTypes(ComponentTypes& types) {
  types.add<ConnectionStatusRelay>();
  types.add<LoadingCircle>();
  types.add<SystemEvents>();
}

}  // namespace quav
