#include "menus/start/handle_timeout.h"

#include "client/game_server_state.h"
#include "engine/engine.h"

namespace quav {

void HandleTimeout::describe(TypeBuilder<HandleTimeout>& type) {
  type.base<Component>();
  type.fields<&HandleTimeout::secondsUntilTimeout_>();
}

void HandleTimeout::OnActivated() { startTime_ = engine().clock().bootMillis(); }

void HandleTimeout::OnFrame() {
  const std::int64_t elapsed = (engine().clock().bootMillis() - startTime_) / 1000;
  if (static_cast<double>(elapsed) >= secondsUntilTimeout_) GameServerState::Instance().resetState();
}

}  // namespace quav
