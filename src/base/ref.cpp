#include "base/ref.h"

#include <vector>

namespace quav {
namespace {

std::uint32_t nextUnused = 1;  // slot 0 belongs to references that were never set

// Never destroyed: objects with static lifetime end after everything else.
std::vector<std::uint32_t>& freeSlots() {
  static auto* slots = new std::vector<std::uint32_t>;
  return *slots;
}

}  // namespace

constinit std::uint32_t Liveness::generations_[slots];

Liveness Liveness::begin() {
  Liveness made;
  if (auto& free = freeSlots(); !free.empty()) {
    made.slot_ = free.back();
    free.pop_back();
  } else {
    if (nextUnused == slots) throw Error("too many objects live at once");
    made.slot_ = nextUnused++;
    made.current() = 1;
  }
  made.generation_ = made.current();
  return made;
}

void Liveness::end() {
  if (!alive()) return;
  // A slot whose generations are used up retires, so that an old reference can never come alive again.
  if (++current() != 0) freeSlots().push_back(slot_);
}

}  // namespace quav
