#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace quav {

struct GamePiggybankCollect;

// What breaks the piggy bank with all that is in it now, under the offer that makes the most of it. The mail
// is the one in which the hammer has come.
std::shared_ptr<GamePiggybankCollect> piggybankCommand(const std::string& mailId = "");
std::int64_t diamondsFrom(GamePiggybankCollect& breaking);

}  // namespace quav
