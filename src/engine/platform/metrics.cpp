#include "engine/platform/metrics.h"

#include <algorithm>
#include <array>
#include <fstream>

#include "base/clock.h"
#include "base/log.h"
#include "base/text.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

bool isSecret(std::string_view key) {
  constexpr std::array secrets = {"receipt", "token", "password", "secret", "mail"};
  return std::ranges::any_of(
      secrets, [name = toLower(key)](const char* secret) { return name.find(secret) != name.npos; });
}

}  // namespace

void Metrics::log(std::string name, Data data) {
  data.insert(defaults_.begin(), defaults_.end());
  record({std::move(name), std::move(data)});
}

void Metrics::logAnonymous(std::string name, Data data) { record({std::move(name), std::move(data), true}); }

void Metrics::record(Entry entry) {
  if (!file_.empty()) write(entry);
  if (entries_.size() == 1000) entries_.pop_front();
  entries_.push_back(std::move(entry));
}

void Metrics::write(const Entry& entry) {
  Table data;
  for (const auto& [key, value] : entry.data) data.add(key, isSecret(key) ? Value("...") : Value(value));
  Table line;
  line.add("time", clock_.calendarMillis());
  line.add("event", entry.name);
  line.add("data", data);
  std::ofstream file(file_, std::ios::app);
  if (file << JsonSerializer::Encode(line).value() << '\n' << std::flush) return;
  Log::error("{} cannot be written: no more metrics go there", file_.string());
  file_.clear();
}

}  // namespace quav
