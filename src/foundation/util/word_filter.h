#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/plain_assets.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "foundation/util/regular_expression.h"

namespace quav {

// Finds bad words in what players write, before it goes to the server. The scene gives it the words.
class WordFilter : public SingletonBehaviour<WordFilter> {
 public:
  static void describe(TypeBuilder<WordFilter>& type) {
    type.base<Component>();
    type.fields<&WordFilter::wordsFile, &WordFilter::acceptedWords>();
  }

  void OnStarted() override;

  // An accepted name alone is always fine, whatever it contains.
  bool IsBadString(std::string_view words) const;

  std::shared_ptr<BytesAsset> wordsFile;  // a regular expression on each line; an empty one finds everything
  std::shared_ptr<BytesAsset> acceptedWords;  // a name on each line

 private:
  std::vector<RegularExpression> patterns_;
  std::vector<std::string> properNouns_;  // in lower case
};

}  // namespace quav
