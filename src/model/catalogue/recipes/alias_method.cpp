#include "model/catalogue/recipes/alias_method.h"

#include <numeric>

#include "base/error.h"
#include "model/rng.h"

namespace quav {

// Every device must come to the same columns, so the order of these steps is part of the rules.
AliasMethod::AliasMethod(const std::vector<double>& weights) : columns_(weights.size()) {
  if (weights.empty()) throw ArgumentError("Probability vector must be nonempty.");
  const double sum = std::accumulate(weights.begin(), weights.end(), 0.0);
  const double count = static_cast<double>(weights.size());
  const double average = 1.0 / count;

  std::vector<double> rest;
  std::vector<std::int32_t> small, large;  // columns with too little, and with enough to give away
  for (const double weight : weights) {
    const auto index = static_cast<std::int32_t>(rest.size());
    rest.push_back(weight / sum);
    (rest.back() >= average ? large : small).push_back(index);
  }
  while (!small.empty() && !large.empty()) {
    const std::int32_t less = small.back(), more = large.back();
    small.pop_back();
    large.pop_back();
    columns_[less] = {rest[less] * count, more};
    rest[more] = rest[more] + rest[less] - average;
    (rest[more] >= average ? large : small).push_back(more);
  }
  // What is left over differs from a full column only by rounding, and keeps its probability of 1.
}

std::int32_t AliasMethod::next(RNG& rng) const {
  const std::int32_t index = rng.rand(static_cast<std::int32_t>(columns_.size()));
  const Column& column = columns_[index];
  return rng.randd() < column.probability ? index : column.alias;
}

}  // namespace quav
