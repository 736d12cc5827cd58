#pragma once

#include <functional>
#include <type_traits>

#include "base/event.h"
#include "engine/engine.h"
#include "engine/scene/routine.h"

namespace quav {

// Waits for what the server sends when a command has asked for it. False when that takes longer than so many
// seconds: nobody waits for ever because there is no connection.
//
//   if (!act<GameMarketView>({}, userId)) co_return;
//   if (!co_await heard(game.marketupdated)) ...
//
// Where others may be meant too, `isMeant` hears them all until it has recognised its own.
template <class... Args>
Routine<bool> heard(Event<Args...>& news, double patience = 10,
                    std::type_identity_t<std::function<bool(Args...)>> isMeant = nullptr) {
  struct : Tracked {
    bool isThere = false;
  } answer;
  news.subscribe(&answer, [&](Args... args) {
    if (!answer.isThere) answer.isThere = !isMeant || isMeant(args...);
  });
  const double latest = Engine::current().time() + patience;
  co_await until([&] { return answer.isThere || Engine::current().time() > latest; });
  co_return answer.isThere;
}

}  // namespace quav
