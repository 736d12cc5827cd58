// Plays the first evening of the game many times and tells what it was like, for whoever balances it.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "model/catalogue/all_data.h"
#include "tools/catalogue.h"
#include "tools/evening/evening.h"

namespace quav {
namespace {

double part(std::vector<double> values, double share) {
  std::ranges::sort(values);
  return values[static_cast<std::size_t>(share * static_cast<double>(values.size() - 1))];
}

void tell(const std::vector<Evening>& evenings) {
  std::map<std::string, std::vector<double>> milestones;
  std::map<std::string, std::pair<int, double>> waits;
  std::map<std::string, SimulatedPlayer::Deed> deeds;
  for (const Evening& evening : evenings) {
    for (const auto& [name, minute] : evening.milestones) milestones[name].push_back(minute);
    for (const auto& [name, deed] : evening.deeds) {
      deeds[name].times += deed.times;
      deeds[name].coins += deed.coins;
      deeds[name].xp += deed.xp;
    }
    for (const SimulatedPlayer::Wait& wait : evening.waits) {
      if (wait.length < 0.5) continue;
      ++waits[wait.reason].first;
      waits[wait.reason].second += wait.length;
    }
  }
  const auto count = static_cast<double>(evenings.size());
  std::printf("%zu evenings; minutes of play\n\n%-24s %8s %8s %8s %8s\n", evenings.size(), "", "reached",
              "earliest", "median", "latest");
  for (const auto& [name, minutes] : milestones) {
    std::printf("%-24s %7.0f%% %8.1f %8.1f %8.1f\n", name.c_str(),
                100 * static_cast<double>(minutes.size()) / count, part(minutes, 0), part(minutes, 0.5),
                part(minutes, 1));
  }
  std::printf("\n%-10s %6s %8s %8s %8s %8s %8s %8s %8s\n", "at minute", "level", "coins", "poorest", "voices",
              "beds", "quests", "waited", "longest");
  for (std::size_t i = 0; i < evenings[0].looks.size(); ++i) {
    const auto median = [&](auto field, double share = 0.5) {
      std::vector<double> values;
      for (const Evening& evening : evenings) values.push_back(static_cast<double>(evening.looks[i].*field));
      return part(values, share);
    };
    using Look = Evening::Look;
    std::printf("%-10.0f %6.0f %8.0f %8.0f %8.0f %8.0f %8.0f %7.0f%% %7.1fm  %s\n",
                evenings[0].looks[i].minute, median(&Look::level), median(&Look::coins),
                median(&Look::coins, 0), median(&Look::voices), median(&Look::freeBeds),
                median(&Look::quests), 100 * median(&Look::waited), median(&Look::longestWait, 1),
                evenings[0].looks[i].when);
  }
  std::printf("\nwaits of more than half a minute, in one evening\n");
  for (const auto& [reason, sum] : waits)
    std::printf("for %-20s %6.1f times, %6.1f minutes\n", reason.c_str(), sum.first / count,
                sum.second / count);
  std::printf("\n%-24s %8s %8s %8s\n", "what they did", "times", "coins", "xp");
  for (const auto& [name, deed] : deeds) {
    std::printf("%-24s %8.1f %8.0f %8.0f\n", name.c_str(), deed.times / count,
                static_cast<double>(deed.coins) / count, static_cast<double>(deed.xp) / count);
  }
}

}  // namespace
}  // namespace quav

int main(int count, char** words) {
  using namespace quav;
  if (count > 2 || (count == 2 && std::atoi(words[1]) < 1)) {
    std::fprintf(stderr, "usage: %s [EVENINGS]\nPlays so many first evenings, 20 unless told otherwise.\n",
                 words[0]);
    return EXIT_FAILURE;
  }
  try {
    const auto program = std::filesystem::read_symlink("/proc/self/exe");
    Engine engine({.content = program.parent_path() / "../../content"});
    loadCatalogue(engine);
    ManualClock clock;
    std::vector<Evening> evenings;
    for (int seed = 1; seed <= (count == 2 ? std::atoi(words[1]) : 20); ++seed)
      evenings.push_back(playEvening(clock, seed));
    tell(evenings);
    return EXIT_SUCCESS;
  } catch (...) {
    Log::currentException("the evening was not played");
    return EXIT_FAILURE;
  }
}
