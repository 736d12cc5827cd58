#include "tools/toolbox/cloud_signature.h"

#include <fmt/chrono.h>
#include <openssl/hmac.h>
#include <openssl/sha.h>

#include <map>

#include "base/text.h"

namespace quav {
namespace {

std::string asHex(std::string_view bytes) {
  std::string text;
  for (const char byte : bytes) text += fmt::format("{:02x}", static_cast<unsigned char>(byte));
  return text;
}

std::string digestOf(std::string_view text) {
  std::string digest(SHA256_DIGEST_LENGTH, '\0');
  SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(),
         reinterpret_cast<unsigned char*>(digest.data()));
  return asHex(digest);
}

std::string sealed(std::string_view key, std::string_view text) {
  std::string seal(SHA256_DIGEST_LENGTH, '\0');
  HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()),
       reinterpret_cast<const unsigned char*>(text.data()), text.size(),
       reinterpret_cast<unsigned char*>(seal.data()), nullptr);
  return seal;
}

}  // namespace

void signRequest(HttpRequest& request, const CloudCredentials& credentials, std::string_view region,
                 std::string_view service, std::int64_t now) {
  const std::size_t host = request.url.find("://") + 3,
                    path = std::min(request.url.find('/', host), request.url.size());
  const std::string moment =
      fmt::format("{:%Y%m%dT%H%M%SZ}", fmt::gmtime(static_cast<std::time_t>(now / 1000)));
  const std::string day = moment.substr(0, 8), bodyDigest = digestOf(request.body);
  request.headers.emplace_back("x-amz-content-sha256", bodyDigest);
  request.headers.emplace_back("x-amz-date", moment);
  if (!credentials.token.empty()) request.headers.emplace_back("x-amz-security-token", credentials.token);

  std::map<std::string, std::string> covered{{"host", request.url.substr(host, path - host)}};
  for (const auto& [name, value] : request.headers) covered[toLower(name)] = value;
  std::string lines, names;
  for (const auto& [name, value] : covered) {
    lines += name + ':' + value + '\n';
    names += (names.empty() ? "" : ";") + name;
  }
  const std::string address = path < request.url.size() ? request.url.substr(path) : "/";
  const std::string whole =
      fmt::format("{}\n{}\n\n{}\n{}\n{}", request.method, address, lines, names, bodyDigest);

  const std::string scope = fmt::format("{}/{}/{}/aws4_request", day, region, service);
  std::string key = "AWS4" + credentials.secret;
  for (const std::string_view part :
       {std::string_view(day), region, service, std::string_view("aws4_request")})
    key = sealed(key, part);
  const std::string signature =
      asHex(sealed(key, fmt::format("AWS4-HMAC-SHA256\n{}\n{}\n{}", moment, scope, digestOf(whole))));
  request.headers.emplace_back("Authorization",
                               fmt::format("AWS4-HMAC-SHA256 Credential={}/{},SignedHeaders={},Signature={}",
                                           credentials.key, scope, names, signature));
}

}  // namespace quav
