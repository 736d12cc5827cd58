#include "tools/toolbox/s3_logging.h"

#include <filesystem>
#include <span>

#include "base/log.h"
#include "engine/assets/bundle_writer.h"
#include "engine/engine.h"
#include "engine/http/http.h"
#include "engine/http/web_address.h"
#include "json/json_builders.h"
#include "json/json_serializer.h"
#include "tools/toolbox/cloud_signature.h"
#include "tools/toolbox/tool_setting.h"

namespace quav {
namespace {

Routine<JsonObject> askIdentities(std::string operation, JsonObject question) {
  HttpRequest request("POST", toolSetting("QUAV_LOG_IDENTITIES"), question.ToString());
  request.headers = {{"Content-Type", "application/x-amz-json-1.1"},
                     {"X-Amz-Target", "AWSCognitoIdentityService." + operation}};
  const HttpAnswer answer = co_await Engine::current().http().send(std::move(request));
  if (!answer.isSuccess()) throw Error(fmt::format("no credentials: {} {}", answer.status, answer.error));
  co_return JsonObject(JsonSerializer::Decode(answer.body));
}

Routine<CloudCredentials> guestCredentials(std::string pool) {
  const JsonObject guest =
      co_await askIdentities("GetId", JsonObjectBuilder().add("IdentityPoolId", pool).build());
  const JsonObject answer = co_await askIdentities(
      "GetCredentialsForIdentity", JsonObjectBuilder().add("IdentityId", guest.get("IdentityId")).build());
  const JsonObject found = answer.getJsonObject("Credentials");
  co_return CloudCredentials{found.getString("AccessKeyId").value_or(""),
                             found.getString("SecretKey").value_or(""),
                             found.getString("SessionToken").value_or("")};
}

}  // namespace

Routine<bool> S3Logging::PostObject(std::string filename, std::string contents) {
  const std::string pool = toolSetting("QUAV_LOG_POOL"), region = pool.substr(0, pool.find(':'));
  const std::string storage = toolSetting("QUAV_LOG_STORAGE");
  const auto bytes = std::as_bytes(std::span(contents));
  const auto packed = BundleWriter::pack({{filename, {bytes.begin(), bytes.end()}}});
  const std::string upload = std::filesystem::path(filename).replace_extension(".zip").string();
  Log::info("Preparing log to send: {}", upload);

  const std::string folder = fmt::format("{}/{}/", bucketName, folderName);
  HttpRequest request("PUT", storage + '/' + folder + percentEncoded(upload),
                      std::string(reinterpret_cast<const char*>(packed.data()), packed.size()));
  request.headers = {{"Content-Type", "application/zip"}, {"x-amz-acl", "private"}};
  HttpAnswer answer;
  try {
    const CloudCredentials credentials = co_await guestCredentials(pool);
    Engine& engine = Engine::current();
    signRequest(request, credentials, region, "s3", engine.clock().calendarMillis());
    answer = co_await engine.http().send(std::move(request));
  } catch (const Error& error) {
    answer.error = error.what();
  }
  if (answer.isSuccess()) {
    Log::info("Log sucessful: {}", folder + upload);
  } else {
    Log::error("Failed to send log:\n{} {}", answer.status, answer.error);
  }
  co_return answer.isSuccess();
}

}  // namespace quav
