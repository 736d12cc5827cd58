#pragma once

#include <random>
#include <string>
#include <vector>

#include "base/type.h"
#include "base/value.h"

namespace quav {

// Where two records part, each place with the path that leads there: "islands[2].name: "Reef" vs "Atoll"".
struct Differences {
  std::vector<std::string> places;
  int compared = 0;  // values, at every depth

  std::string report() const;  // the first places and how many there are; empty when there are none
};

// Of JSON, or of anything else that has become plain data. What only one side has is a difference too.
Differences deepCompare(const Value& first, const Value& second);
// Of records, components or assets, by the fields that they describe.
template <Described T>
Differences deepCompare(const T& first, const T& second) {
  FieldContext context;
  return deepCompare(FieldTraits<T>::write(first, context), FieldTraits<T>::write(second, context));
}

// Gives random values to the fields that the type describes, so that it can be seen whether all of them come
// back from wherever the record is written. Fields that only take certain values keep theirs.
void randomize(void* record, const Type& type, std::mt19937& random);
template <Described T>
void randomize(T& record, std::mt19937& random) {
  randomize(&record, typeOf<T>(), random);
}

}  // namespace quav
