#pragma once

namespace quav {

// Goals for a day, which the server makes from some level on.
void SendDailyQuestRequest();
// Drops what has run out, which nobody can collect any more, and asks for others in its place.
void dropExpiredQuests();

}  // namespace quav
