#pragma once

#include <string>

#include "menus/options/option_page_script.h"

namespace quav {

// Lets the player choose one of the languages that the game speaks.
class LanguageMenuScript final : public OptionPageScript {
 public:
  static void describe(TypeBuilder<LanguageMenuScript>& type);
  void Choose(const std::string& code);
};

}  // namespace quav
