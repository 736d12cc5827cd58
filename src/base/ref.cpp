#include "base/ref.h"

#include <vector>

namespace quav {
namespace {

struct Slots {
  std::vector<std::uint32_t> generations{0};  // slot 0 belongs to references that were never set
  std::vector<std::uint32_t> free;
};

// Never destroyed: objects with static lifetime end after everything else.
Slots& slots() {
  static auto* all = new Slots;
  return *all;
}

}  // namespace

constinit std::uint32_t* Liveness::generations_ = nullptr;

Liveness Liveness::begin() {
  Slots& all = slots();
  Liveness made;
  if (all.free.empty()) {
    made.slot_ = static_cast<std::uint32_t>(all.generations.size());
    all.generations.push_back(1);
    generations_ = all.generations.data();
  } else {
    made.slot_ = all.free.back();
    all.free.pop_back();
  }
  made.generation_ = all.generations[made.slot_];
  return made;
}

void Liveness::end() {
  if (!alive()) return;
  // A slot whose generations are used up retires, so that an old reference can never come alive again.
  if (++generations_[slot_] != 0) slots().free.push_back(slot_);
}

}  // namespace quav
