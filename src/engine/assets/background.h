#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>

namespace quav {

// Work that would hold up a frame, done one after the other on a thread of its own. What follows from it runs
// on the main thread, in the order in which it was asked for.
class Background {
 public:
  Background() = default;
  Background(const Background&) = delete;
  ~Background();  // drops what has not been done

  void run(std::function<void()> work, std::function<void()> then);

  // Runs what follows from finished work. Waiting for all that was asked for until now makes the frame in
  // which it arrives the same in every run.
  enum class Unfinished { wait, leave };
  void step(Unfinished unfinished);

 private:
  struct Job {
    std::function<void()> work, then;
    bool done = false;
  };
  void workOn();

  std::deque<std::unique_ptr<Job>> jobs_;  // leave on the main thread only, with all that they hold
  std::mutex mutex_;
  std::condition_variable changed_;
  bool ending_ = false;
  std::thread thread_;  // from the first job on
};

}  // namespace quav
