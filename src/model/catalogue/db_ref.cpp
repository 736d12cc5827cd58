#include "model/catalogue/db_ref.h"

#include "client/game_server_state.h"
#include "model/catalogue/game_static_state.h"

namespace quav {
namespace {

// One look-up for each kind; without a catalogue nothing is found.
template <class Find>
auto inCatalogue(const Find& find) -> decltype(find(std::declval<const GameStaticState&>())) {
  const GameStaticState* catalogue = GameServerState::Instance().getStaticData();
  return catalogue ? find(*catalogue) : nullptr;
}

}  // namespace

template <>
const EntityStatic* findDefinition(std::int32_t id) {
  return inCatalogue([&](const GameStaticState& catalogue) { return catalogue.getItemByID(id); });
}

}  // namespace quav
