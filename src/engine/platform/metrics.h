#pragma once

#include <deque>
#include <filesystem>
#include <map>
#include <string>

namespace quav {

class Clock;

// Takes note of what players do. Nothing leaves this machine: the events are recorded, and on request also
// written to a file.
class Metrics {
 public:
  using Data = std::map<std::string, std::string>;
  struct Entry {
    std::string name;
    Data data;
    bool isAnonymous = false;
  };

  explicit Metrics(const Clock& clock) : clock_(clock) {}

  void setConsent(bool consent) { hasConsent_ = consent; }
  bool hasConsent() const { return hasConsent_; }
  // Goes with every event that does not say otherwise, and that is not anonymous.
  void setDefault(const std::string& key, std::string value) { defaults_[key] = std::move(value); }

  void log(std::string name, Data data = {});
  void logAnonymous(std::string name, Data data = {});

  const std::deque<Entry>& entries() const { return entries_; }  // the last thousand
  // One line of JSON for each event from now on; values that could open an account are left out.
  void writeTo(std::filesystem::path file) { file_ = std::move(file); }

 private:
  void record(Entry entry);
  void write(const Entry& entry);

  const Clock& clock_;
  bool hasConsent_ = false;
  Data defaults_;
  std::deque<Entry> entries_;
  std::filesystem::path file_;
};

}  // namespace quav
