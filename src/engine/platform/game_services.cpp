#include "engine/platform/game_services.h"

#include <algorithm>

namespace quav {

void GameServices::signIn(const Tracked* owner, std::function<void(bool, const std::string&)> answered) {
  desk_.note("games.signIn");
  const auto [outcome, delivery] = signIns.take({});
  desk_.answer([this, outcome] { user_ = outcome.succeeds ? outcome : SignIn{false, "", "", ""}; }, delivery);
  desk_.answer(
      owner, [outcome, answered = std::move(answered)] { answered(outcome.succeeds, outcome.message); },
      delivery);
}

void GameServices::requestServerCode(bool refresh, const Tracked* owner,
                                     std::function<void(const std::string&)> answered) {
  desk_.note(refresh ? "games.requestServerCode anew" : "games.requestServerCode");
  const auto [code, delivery] = serverCodes.take(isSignedIn() ? "local" : "");
  desk_.answer(owner, [code, answered = std::move(answered)] { answered(code); }, delivery);
}

void GameServices::reportAchievement(const std::string& id, double percent, const Tracked* owner,
                                     std::function<void(bool)> answered) {
  desk_.note("games.reportAchievement " + id);
  if (isSignedIn()) {
    double& reported = achievements_[id];
    reported = std::max(reported, percent);
  }
  desk_.answer(owner, [succeeded = isSignedIn(), answered = std::move(answered)] { answered(succeeded); });
}

}  // namespace quav
