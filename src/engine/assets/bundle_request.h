#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/bundle.h"
#include "engine/assets/hash128.h"
#include "engine/http/http.h"

namespace quav {

class Engine;

// Fetches one bundle from the app's package, the download cache or a server. It is done in a later step than
// the one that sent it, and then has either a bundle or an error.
class BundleRequest : public std::enable_shared_from_this<BundleRequest> {
 public:
  // Not kept.
  static std::shared_ptr<BundleRequest> uncached(Engine& engine, std::string address);
  // Kept in the download cache by the bundle's file name, and only fetched when it is not there under this
  // hash. Bytes with another hash are refused, wherever they come from.
  static std::shared_ptr<BundleRequest> cached(Engine& engine, std::string address, Hash128 hash);
  // Kept by its whole address, and fetched again for another version.
  static std::shared_ptr<BundleRequest> cached(Engine& engine, std::string address, int version);

  void send();

  const std::string& address() const { return address_; }
  bool isDone() const { return done_; }
  double progress() const;                                           // 0 to 1
  const std::string& error() const { return error_; }                // empty when it went well
  const std::shared_ptr<Bundle>& bundle() const { return bundle_; }  // not mounted

 private:
  BundleRequest(Engine& engine, std::string address, std::string name, Hash128 cachedAs, Hash128 hash = {})
      : engine_(engine),
        address_(std::move(address)),
        name_(std::move(name)),
        cachedAs_(cachedAs),
        hash_(hash) {}

  void fetch();
  // Reads, opens and keeps the bundle in the background.
  void open(std::function<std::vector<std::byte>()> read, bool keep, std::function<void(std::string)> failed);
  std::shared_ptr<Bundle> opened(std::vector<std::byte> bytes) const;
  void finish(std::shared_ptr<Bundle> bundle, std::string error);

  Engine& engine_;
  std::string address_;
  std::string name_;  // in the download cache
  Hash128 cachedAs_;  // zero: not cached
  Hash128 hash_;      // of its bytes; zero: unknown
  std::optional<HttpCall> call_;
  bool sent_ = false, done_ = false;
  std::string error_;
  std::shared_ptr<Bundle> bundle_;
};

}  // namespace quav
