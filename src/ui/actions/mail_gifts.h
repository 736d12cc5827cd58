#pragma once

#include <memory>
#include <string>

namespace quav {

struct GameMailCollect;

// Takes what needs no place out of one of the player's letters. Some name an island, and go to that alone.
std::shared_ptr<GameMailCollect> takeOutOfMail(const std::string& mailId, const std::string& attachmentId);

}  // namespace quav
