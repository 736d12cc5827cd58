#include "client/server/server_addresses.h"

#include <ranges>

#include "base/log.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "foundation/files/vfs.h"
#include "foundation/singletons/per_engine.h"

namespace quav {
namespace {

constexpr const char* liveGameHost = "game.quav.example";
constexpr const char* liveAuthHost = "auth.quav.example";

struct Overrides {
  std::string server, auth;
};
PerEngine<Overrides>& overrides() {
  static auto& overrides = *new PerEngine<Overrides>;
  return overrides;
}

std::string environment(const std::string& address, const char* liveHost, const char* elsewhere) {
  for (const auto& [part, name] : {std::pair(liveHost, "live"), {"dev1", "dev1"}, {"dev2", "dev2"}}) {
    if (address.find(part) != address.npos) return name;
  }
  return elsewhere;
}

}  // namespace

void CheckServerOverrideSettings() {
  std::string text;
  try {
    if (const auto bytes = VFS::ReadFile("file:server.txt")) text = decodeUtf8(*bytes);
  } catch (const Error& failure) {
    Log::info("{}", failure.what());
  }
  for (const auto line : std::views::split(text, '\n')) {
    std::string_view rest(line.begin(), line.end());
    if (rest.ends_with('\r')) rest.remove_suffix(1);
    const std::size_t equals = rest.find('=');
    if (equals == rest.npos) continue;
    const std::string key = toLower(rest.substr(0, equals));
    rest.remove_prefix(equals + 1);
    const std::string value(rest.substr(0, rest.find('=')));
    if (key == "server") {
      overrideServerAddress(value);
    } else if (key == "auth") {
      overrides()->auth = value;
      Log::info("Using Auth Override: {}", value);
    }
  }
}

void overrideServerAddress(std::string address) {
  Log::info("Using Server Override: {}", address);
  overrides()->server = std::move(address);
}

bool isServerNamed() { return !overrides()->server.empty(); }

std::string serverAddress() {
  const std::string& other = overrides()->server;
  return other.empty() ? fmt::format("https://{}/crap-app/", liveGameHost) : other;
}
std::string vykAuthServerAddress() {
  const std::string& other = overrides()->auth;
  return other.empty() ? fmt::format("https://{}/auth/api/", liveAuthHost) : other;
}

std::string GameAddress() { return serverAddress() + "quav2rh"; }
std::string AuthAddress() { return serverAddress() + "quav2auth"; }
std::string CSRAddress() { return serverAddress() + "quav2csr"; }

std::string GameEnvironment() {
  return environment(serverAddress(), liveGameHost, GameServerState::disableServer ? "offline" : "local");
}
std::string AuthEnvironment() { return environment(vykAuthServerAddress(), liveAuthHost, "local"); }

}  // namespace quav
