#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/ordered_map.h"

namespace quav {

// What a player writes to the support, and what helps to answer it.
struct CSRReport {
  std::string game, name, category, displayName, level, loginType, email, subject, message;
  std::string clientVersion, deviceModel, os, userGameId;
  std::vector<std::pair<std::string, std::string>> fileLocations;  // saved files, by file system and path
  OrderedMap<std::string, std::string> manualFiles;                // other texts, by file name
};

// Sends reports to the address in the global setting "CSRSupport.url" unless another is given.
struct CSRSupport {
  using CSRResponse =
      std::function<void(int code, const std::string& response)>;  // code 0: nobody was reached

  // A file that cannot be read is listed without content. Every answer is logged.
  static void SendCSRData(const CSRReport& report, CSRResponse onResponse = {}, std::string address = "");
};

}  // namespace quav
