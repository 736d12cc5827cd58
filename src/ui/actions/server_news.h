#pragma once

#include "base/event.h"
#include "engine/engine.h"
#include "engine/scene/routine.h"

namespace quav {

// Waits for what the server sends when a command has asked for it. False when that takes longer than so many
// seconds: nobody waits for ever because there is no connection.
//
//   if (!act<GameMarketView>({}, userId)) co_return;
//   if (!co_await heard(game.marketupdated)) ...
template <class... Args>
Routine<bool> heard(Event<Args...>& news, double patience = 10) {
  struct : Tracked {
    bool isThere = false;
  } answer;
  news.subscribe(&answer, [&answer](Args...) { answer.isThere = true; });
  const double latest = Engine::current().time() + patience;
  co_await until([&] { return answer.isThere || Engine::current().time() > latest; });
  co_return answer.isThere;
}

}  // namespace quav
