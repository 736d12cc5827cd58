#pragma once

#include <cstdint>
#include <vector>

namespace quav {

class RNG;

// Draws an index by weight, in the same time whatever their number: two draws, one for a column and one for
// which of that column's two indices it is.
class AliasMethod {
 public:
  explicit AliasMethod(const std::vector<double>& weights);  // throws when there are none
  std::int32_t next(RNG& rng) const;

 private:
  struct Column {
    double probability = 1;  // of the column's own index
    std::int32_t alias = 0;
  };
  std::vector<Column> columns_;
};

}  // namespace quav
