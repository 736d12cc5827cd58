#include "engine/assets/crew.h"

#include <algorithm>

namespace quav {

Crew::Crew(std::vector<std::function<void()>> tasks) : tasks_(std::move(tasks)) {
  const std::size_t processors = std::max(1u, std::thread::hardware_concurrency());
  for (std::size_t i = 0; i < std::min(processors, tasks_.size()); ++i) {
    threads_.emplace_back([this] {
      for (std::size_t task; (task = next_++) < tasks_.size(); ++done_) tasks_[task]();
    });
  }
}

Crew::~Crew() {
  next_ = tasks_.size();
  for (std::thread& thread : threads_) thread.join();
}

}  // namespace quav
