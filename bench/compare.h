#pragma once

#include <fmt/format.h>
#include <time.h>

#include <algorithm>
#include <string_view>
#include <vector>

namespace quav {

// Milliseconds that this thread has worked, which a busy machine does not change much.
inline double worked() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// Runs both sides in turn, and prints the median time that each has worked and how many times as long theirs
// took.
template <class Ours, class Theirs>
double compare(std::string_view what, int rounds, Ours ours, Theirs theirs) {
  const auto millisOf = [](auto& side) {
    const double start = worked();
    side();
    return worked() - start;
  };
  const auto median = [](std::vector<double>& times) {
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    return times[times.size() / 2];
  };
  std::vector<double> ourTimes, theirTimes;
  for (int round = 0; round < rounds; ++round) {
    ourTimes.push_back(millisOf(ours));
    theirTimes.push_back(millisOf(theirs));
  }
  const double our = median(ourTimes), their = median(theirTimes);
  fmt::print("{:<28} ours {:9.3f} ms   theirs {:9.3f} ms   ratio {:.2f}\n", what, our, their, their / our);
  return their / our;
}

}  // namespace quav
