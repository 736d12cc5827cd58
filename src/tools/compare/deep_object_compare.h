#pragma once

#include <functional>
#include <map>
#include <random>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/type.h"
#include "base/value.h"

namespace quav {

// Walks two records in step, of JSON or of fields that classes describe, and tells every difference with the
// names that lead there:
//
//   mismatch values for PlayerInfo:level type:long :4: vs :5:
//
// Texts are compared letter by letter. What stands in a list is told under the name of the list.
class DeepObjectCompare {
 public:
  using Tell = std::function<void(const std::string& line)>;

  DeepObjectCompare();  // tells the log
  explicit DeepObjectCompare(Tell tell) : tell_(std::move(tell)) {}

  // At the end, if there was any, also tells how many differences there are in how many fields.
  void compare(std::string_view message, const Value& p1, const Value& p2);
  template <Described T>
  void compare(std::string_view message, const T& p1, const T& p2) {
    compare(message, &p1, &p2, typeOf<T>());
  }
  void compare(std::string_view message, const void* p1, const void* p2, const Type& t);

  // What lies below `header`; gives the number of differences.
  int deepCompare(const std::string& header, const Value& ob1, const Value& ob2);

  // Those of the class and its bases, but for references to other objects.
  static std::vector<const Type::Field*> getAllFields(const Type& t);

  // Gives random values to the fields, so that it can be seen whether all of them come back from wherever the
  // record is written. Lists become empty, and what only takes certain values stays.
  void randomize(void* ob1, const Type& t);
  template <Described T>
  void randomize(T& ob1) {
    randomize(&ob1, typeOf<T>());
  }

 private:
  void end(std::string_view message, int found);
  bool compareField(const std::string& header, const std::string& name, const Value& value1,
                    const Value& value2, bool isDictionary, int& found);
  int compareCollections(const std::string& place, const Value& list1, const Value& list2);
  int different(const std::string& line);
  void setRandomly(const Value& old, const std::function<bool(const Value&)>& set);

  Tell tell_;
  int counter_ = 0;                               // fields visited by this comparison
  std::map<const Table*, const Table*> visited_;  // each record of the first, and its partner
  std::mt19937 rand_;
};

// All that differs, a line each; empty when nothing does.
std::string differences(const Value& first, const Value& second);

}  // namespace quav
