#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class Label;

// Whose game the load screen is about to open, or who signed out last. The support asks for the id.
class LoginAccountInfoMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<LoginAccountInfoMenuScript>& type);

  void ContactSupport();
  void OnStarted() override;

 private:
  void show(const std::string& userGameId, const std::optional<std::string>& name, std::int32_t level);
  void showLastAccount();
  void showOwner();

  Ref<Label> subTitle_, displayName_, level_, supportCode_;
};

}  // namespace quav
