#pragma once

#include <string>

#include "model/json_keys.h"

namespace quav {

// What those who look after players ask the server for, each by its name.

struct AdminRequestAccounts {
  static constexpr const char* ADMIN_REQUEST_ACCOUNTS = "accounts";
  void jsonKeys(JsonKeys& json) { json.keyUnless("search", searchValue, ""); }
  std::string searchValue;
};

struct AdminRequestAdminMail {
  static constexpr const char* ADMIN_REQUEST_ADMIN_MAIL = "admin_mail";
  void jsonKeys(JsonKeys&) {}
};

struct AdminRequestNotes {
  static constexpr const char* ADMIN_REQUEST_PLAYER_NOTES = "notes";
  void jsonKeys(JsonKeys& json) { json.keyUnless("user", userId, ""); }
  std::string userId;
};

struct AdminRequestPresets {
  static constexpr const char* ADMIN_REQUEST_PRESETS = "presets";
  void jsonKeys(JsonKeys&) {}
};

}  // namespace quav
