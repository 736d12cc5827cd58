#pragma once

#include <atomic>
#include <functional>
#include <thread>
#include <vector>

namespace quav {

// Works on many tasks at once, one for each processor, and begins them in their order.
class Crew {
 public:
  explicit Crew(std::vector<std::function<void()>> tasks);
  Crew(const Crew&) = delete;
  ~Crew();  // waits for those that have begun, and drops the others

  bool isDone() const { return done_ == tasks_.size(); }

 private:
  std::vector<std::function<void()>> tasks_;
  std::atomic<std::size_t> next_ = 0, done_ = 0;
  std::vector<std::thread> threads_;
};

}  // namespace quav
