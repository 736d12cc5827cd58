#pragma once

#include <sys/resource.h>

#include <csignal>

namespace quav {

// While it lives no file can grow beyond so many bytes, as on a full disk.
class DiskOf {
 public:
  explicit DiskOf(rlim_t bytes) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit limit{bytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  DiskOf(const DiskOf&) = delete;
  ~DiskOf() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, signal_);
  }

 private:
  rlimit before_{};
  void (*signal_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

}  // namespace quav
