// Plays the first evening of the game many times and tells what it was like, for whoever balances it.

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>

#include "base/log.h"
#include "engine/engine.h"
#include "tools/catalogue.h"
#include "tools/evening/evening.h"

namespace quav {
namespace {

double part(std::vector<double> values, double share) {
  std::ranges::sort(values);
  return values[static_cast<std::size_t>(share * static_cast<double>(values.size() - 1))];
}

// What most of them had never had before, and when.
void tellNews(const std::vector<Evening>& evenings) {
  std::map<std::string, std::vector<double>> minutes;
  for (const Evening& evening : evenings) {
    for (const SimulatedPlayer::News& news : evening.news) minutes[news.what].push_back(news.minute);
  }
  std::vector<std::pair<double, std::string>> inOrder;
  for (const auto& [what, when] : minutes) {
    if (when.size() * 2 > evenings.size()) inOrder.emplace_back(part(when, 0.5), what);
  }
  std::ranges::sort(inOrder);
  std::printf("\nnew to most of them");
  int decade = -1;
  for (const auto& [minute, what] : inOrder) {
    if (const int now = static_cast<int>(minute / 10); now != decade)
      std::printf("\n%5d ", (decade = now) * 10);
    std::printf(" %s", what.c_str());
  }
  const double end = evenings[0].looks.back().minute;
  std::printf("\n\nlongest time without anything new, in minutes\n");
  for (double from = 0; from < end - 1; from += 60) {
    std::vector<double> longest;
    for (const Evening& evening : evenings)
      longest.push_back(longestWithoutNews(evening, from, std::min(from + 60, end)));
    std::printf("%5.0f to %3.0f %8.1f median %8.1f longest\n", from, std::min(from + 60, end),
                part(longest, 0.5), part(longest, 1));
  }
}

// What each day was like, and what was new on it to most of them.
void tellDays(const std::vector<Evening>& evenings) {
  const auto median = [&](auto value) {
    std::vector<double> values;
    for (const Evening& evening : evenings) values.push_back(static_cast<double>(value(evening)));
    return part(values, 0.5);
  };
  std::printf("\n%-5s %6s %8s %8s %8s %8s %6s %4s\n", "day", "level", "coins", "earned", "spent", "open",
              "pearls", "new");
  const std::vector<Evening::Look>& looks = evenings[0].looks;
  std::size_t first = 0;
  for (std::size_t next = 1; next <= looks.size(); ++next) {
    if (next < looks.size() && looks[next].day == looks[first].day) continue;
    const auto sum = [&](auto field) {
      return median([&](const Evening& evening) {
        std::int64_t all = 0;
        for (std::size_t i = first; i < next; ++i) all += evening.looks[i].*field;
        return all;
      });
    };
    const auto last = [&](auto field) {
      return median([&](const Evening& evening) { return evening.looks[next - 1].*field; });
    };
    std::map<std::string, std::size_t> news;
    std::vector<double> counts;
    for (const Evening& evening : evenings) {
      const double from = first == 0 ? 0 : evening.looks[first - 1].minute,
                   to = evening.looks[next - 1].minute;
      double count = 0;
      for (const SimulatedPlayer::News& one : evening.news) {
        if (one.minute <= from || one.minute > to) continue;
        ++news[one.what];
        ++count;
      }
      counts.push_back(count);
    }
    using Look = Evening::Look;
    std::printf("%-5d %6.0f %8.0f %8.0f %8.0f %8.0f %6.0f %4.0f ", looks[first].day, last(&Look::level),
                last(&Look::coins), sum(&Look::earned), sum(&Look::spent), last(&Look::openWishes),
                last(&Look::pearls), part(counts, 0.5));
    for (const auto& [what, times] : news) {
      if (times * 3 > evenings.size()) std::printf(" %s", what.c_str());
    }
    std::printf("\n");
    first = next;
  }
}

void tell(const std::vector<Evening>& evenings) {
  std::map<std::string, std::vector<double>> milestones;
  std::map<std::string, std::pair<int, double>> waits;
  std::map<std::string, SimulatedPlayer::Deed> deeds;
  for (const Evening& evening : evenings) {
    for (const auto& [name, minute] : evening.milestones) milestones[name].push_back(minute);
    for (const auto& [name, deed] : evening.deeds) {
      deeds[name].times += deed.times;
      deeds[name].earned += deed.earned;
      deeds[name].spent += deed.spent;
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
  std::printf("\n%-10s %6s %8s %8s %8s %8s %8s %8s %8s %8s %8s\n", "at minute", "level", "coins", "poorest",
              "waiting", "voices", "beds", "quests", "waited", "longest", "gestures");
  for (std::size_t i = 0; i < evenings[0].looks.size(); ++i) {
    const auto median = [&](auto field, double share = 0.5) {
      std::vector<double> values;
      for (const Evening& evening : evenings) values.push_back(static_cast<double>(evening.looks[i].*field));
      return part(values, share);
    };
    using Look = Evening::Look;
    std::printf("%-10.0f %6.0f %8.0f %8.0f %8.0f %8.0f %8.0f %8.0f %7.0f%% %7.1fm %8.1f  %s\n",
                evenings[0].looks[i].minute, median(&Look::level), median(&Look::coins),
                median(&Look::coins, 0), median(&Look::waitingCoins), median(&Look::voices),
                median(&Look::freeBeds), median(&Look::quests), 100 * median(&Look::waited),
                median(&Look::longestWait, 1), median(&Look::gestures), evenings[0].looks[i].when);
  }
  tellDays(evenings);
  tellNews(evenings);
  std::printf("\nwaits of more than half a minute, in one evening\n");
  for (const auto& [reason, sum] : waits)
    std::printf("for %-20s %6.1f times, %6.1f minutes\n", reason.c_str(), sum.first / count,
                sum.second / count);
  std::printf("\n%-24s %8s %8s %8s %8s\n", "what they did", "times", "earned", "spent", "xp");
  for (const auto& [name, deed] : deeds) {
    std::printf("%-24s %8.1f %8.0f %8.0f %8.0f\n", name.c_str(), deed.times / count,
                static_cast<double>(deed.earned) / count, static_cast<double>(deed.spent) / count,
                static_cast<double>(deed.xp) / count);
  }
}

}  // namespace
}  // namespace quav

int main(int count, char** words) {
  using namespace quav;
  const std::map<std::string_view, Habit> habits = {
      {"regular", Habit::regular}, {"buyer", Habit::buyer}, {"brief", Habit::brief}};
  const auto habit = habits.find(count > 3 ? words[3] : "regular");
  const int players = count > 1 ? std::atoi(words[1]) : 20, furtherDays = count > 2 ? std::atoi(words[2]) : 0;
  if (count > 4 || players < 1 || furtherDays < 0 || habit == habits.end()) {
    std::fprintf(
        stderr,
        "usage: %s [EVENINGS [DAYS [HABIT]]]\n"
        "Plays so many first evenings, 20 unless told otherwise, and each so many days further. Who is\n"
        "regular plays three times a day; a buyer too, and buys at the neighbours' stalls; who is brief\n"
        "plays ten minutes a day.\n",
        words[0]);
    return EXIT_FAILURE;
  }
  try {
    const auto program = std::filesystem::read_symlink("/proc/self/exe");
    Engine engine({.content = program.parent_path() / "../../content"});
    loadCatalogue(engine);
    ManualClock clock;
    std::vector<Evening> evenings;
    for (int seed = 1; seed <= players; ++seed)
      evenings.push_back(playEvening(clock, seed, furtherDays, habit->second));
    tell(evenings);
    return EXIT_SUCCESS;
  } catch (...) {
    Log::currentException("the evening was not played");
    return EXIT_FAILURE;
  }
}
