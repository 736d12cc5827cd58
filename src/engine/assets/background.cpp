#include "engine/assets/background.h"

#include <algorithm>

#include "base/log.h"

namespace quav {

Background::~Background() {
  {
    const std::scoped_lock lock(mutex_);
    ending_ = true;
  }
  changed_.notify_all();
  if (thread_.joinable()) thread_.join();
}

void Background::run(std::function<void()> work, std::function<void()> then) {
  {
    const std::scoped_lock lock(mutex_);
    jobs_.push_back(std::make_unique<Job>(Job{std::move(work), std::move(then)}));
  }
  changed_.notify_all();
  if (!thread_.joinable()) thread_ = std::thread([this] { workOn(); });
}

void Background::workOn() {
  std::unique_lock lock(mutex_);
  while (!ending_) {
    const auto next = std::ranges::find(jobs_, false, [](const auto& job) { return job->done; });
    if (next == jobs_.end()) {
      changed_.wait(lock);
      continue;
    }
    Job& job = **next;
    lock.unlock();
    try {
      job.work();
    } catch (...) {
      Log::currentException("work in the background failed");
    }
    lock.lock();
    job.done = true;
    changed_.notify_all();
  }
}

void Background::step(Unfinished unfinished) {
  std::unique_lock lock(mutex_);
  // What these ask for in turn comes in a later step.
  for (std::size_t left = jobs_.size(); left > 0; --left) {
    if (unfinished == Unfinished::wait) changed_.wait(lock, [&] { return jobs_.front()->done; });
    if (!jobs_.front()->done) return;
    const auto job = std::move(jobs_.front());
    jobs_.pop_front();
    lock.unlock();
    Log::tellWaiting();  // of what went wrong in the work
    try {
      job->then();
    } catch (...) {
      Log::currentException("the answer to work in the background failed");
    }
    lock.lock();
  }
}

}  // namespace quav
