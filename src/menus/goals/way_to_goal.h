#pragma once

#include <functional>
#include <memory>

namespace quav {

class Quest;

// Takes the player to where the next part of a quest can be done: to the structure or monster, or to the shop
// for what they have not got yet. None when there is no such place, as for reaching a level.
std::function<void()> wayTo(const Quest& quest);

// The first goal that waits for an egg which nobody has begun yet. Its description tells who sings for it.
std::shared_ptr<Quest> goalForDuet();

}  // namespace quav
