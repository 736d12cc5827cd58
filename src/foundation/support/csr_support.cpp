#include "foundation/support/csr_support.h"

#include "base/log.h"
#include "base/text.h"
#include "foundation/files/vfs.h"
#include "foundation/settings/project_settings.h"
#include "foundation/util/utils.h"
#include "foundation/web/vyk_web_request.h"
#include "json/json_builders.h"

namespace quav {
namespace {

std::string savedText(const std::string& fileSystem, const std::string& path) {
  const auto slash = path.rfind('/');
  const std::string folder = slash == path.npos ? "" : path.substr(0, slash);
  try {
    return VFS::LoadStringFromFile(fileSystem, folder, path.substr(slash + 1)).value_or("");
  } catch (const std::exception&) {
    return "";
  }
}

// "save:folder/file!...|manual:log.txt!...", each text and then the whole in Base64.
std::string attachments(const CSRReport& report) {
  std::string files;
  const auto add = [&](const std::string& source, const std::string& name, const std::string& text) {
    files += fmt::format("{}{}:{}!{}", files.empty() ? "" : "|", source, name, Utils::ToBase64(text));
  };
  for (const auto& [fileSystem, path] : report.fileLocations)
    add(fileSystem, path, savedText(fileSystem, path));
  for (const auto& [name, text] : report.manualFiles) add("manual", name, text);
  return Utils::ToBase64(files);
}

}  // namespace

void CSRSupport::SendCSRData(const CSRReport& report, CSRResponse onResponse, std::string address) {
  if (address.empty()) address = ProjectSettings::GlobalSettings().getSetting("CSRSupport.url", "");
  JsonObjectBuilder json;
  json.add("game", report.game)
      .add("name", report.name)
      .add("category", report.category)
      .add("displayName", report.displayName)
      .add("level", report.level)
      .add("loginType", report.loginType)
      .add("email", report.email)
      .add("subject", report.subject)
      .add("message", report.message)
      .add("version", report.clientVersion)
      .add("device", report.deviceModel)
      .add("os", report.os)
      .add("userGameId", report.userGameId)
      .add("files", attachments(report));
  VykWebRequest request("POST", address, json.build().ToString());
  request.headers.add("Content-Type", "application/json;charset=UTF-8");
  request.Send([onResponse = std::move(onResponse)](const HttpAnswer& answer) {
    const std::string text = decodeUtf8(std::as_bytes(std::span(answer.body)));
    if (!answer.error.empty()) Log::error("CSR RequestError: {}", answer.error);
    Log::error("CSR Request: {}\n{}", answer.status, text);
    if (onResponse) onResponse(answer.status, text);
  });
}

}  // namespace quav
