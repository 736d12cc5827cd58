#include "engine/assets/bundle_request.h"

#include <fmt/format.h>

#include "engine/assets/assets.h"
#include "engine/assets/files.h"
#include "engine/engine.h"

namespace quav {
namespace {

constexpr std::size_t largestBundle = 512 << 20;
// In seconds: on a slow line it may take as long as it needs, while anything comes at all.
constexpr double longestDownload = 24 * 60 * 60;

}  // namespace

std::shared_ptr<BundleRequest> BundleRequest::uncached(Engine& engine, std::string address) {
  return std::shared_ptr<BundleRequest>(new BundleRequest(engine, std::move(address), "", {}));
}
std::shared_ptr<BundleRequest> BundleRequest::cached(Engine& engine, std::string address, Hash128 hash) {
  std::string name = address.substr(address.rfind('/') + 1);
  return std::shared_ptr<BundleRequest>(
      new BundleRequest(engine, std::move(address), std::move(name), hash, hash));
}
std::shared_ptr<BundleRequest> BundleRequest::cached(Engine& engine, std::string address, int version) {
  const Hash128 cachedAs{1, static_cast<std::uint32_t>(version)};
  return std::shared_ptr<BundleRequest>(new BundleRequest(engine, address, address, cachedAs));
}

void BundleRequest::send() {
  if (std::exchange(sent_, true)) return;
  Assets& assets = engine_.assets();
  // The files that came with the game are open and as they should be.
  const bool isPackaged = !hash_.isZero() && !assets.packagedFile(address_).empty();
  if (const auto own = isPackaged ? assets.packaged(name_, hash_) : nullptr) {
    return assets.background_.run(
        [] {}, [self = shared_from_this(), own] { self->finish(std::make_shared<Bundle>(*own), ""); });
  }
  const DownloadCache& downloads = assets.downloads();
  if (!downloads.holds(name_, cachedAs_)) return fetch();
  open([file = downloads.file(name_, cachedAs_)] { return readFile(file); }, false,
       [this](const std::string&) { fetch(); });  // what was kept is damaged
}

double BundleRequest::progress() const { return done_ ? 1 : call_ ? call_->progress() : 0; }

void BundleRequest::fetch() {
  const auto failed = [this](std::string error) { finish(nullptr, std::move(error)); };
  const auto packaged = engine_.assets().packagedFile(address_);
  if (!packaged.empty()) return open([packaged] { return readFile(packaged); }, true, failed);

  HttpRequest request(address_);
  request.largestAnswer = largestBundle;
  request.totalTimeout = longestDownload;
  call_ =
      engine_.http().send(std::move(request), [self = shared_from_this(), failed](const HttpAnswer& answer) {
        if (answer.status == 0) return failed(answer.error);
        if (!answer.isSuccess()) return failed(fmt::format("the server answered {}", answer.status));
        const auto bytes = std::as_bytes(std::span(answer.body));
        self->open([bytes = std::vector(bytes.begin(), bytes.end())] { return bytes; }, true, failed);
      });
}

std::shared_ptr<Bundle> BundleRequest::opened(std::vector<std::byte> bytes) const {
  if (!hash_.isZero() && Hash128::of(bytes) != hash_)
    throw FormatError(name_ + " is another version than the one asked for, or damaged");
  return std::make_shared<Bundle>(std::move(bytes), engine_.assets().kinds_, engine_.assets());
}

void BundleRequest::open(std::function<std::vector<std::byte>()> read, bool keep,
                         std::function<void(std::string)> failed) {
  struct Outcome {
    std::shared_ptr<Bundle> bundle;
    std::string error;
  };
  const auto outcome = std::make_shared<Outcome>();
  Assets& assets = engine_.assets();
  assets.background_.run(
      [this, outcome, read = std::move(read), keep, &assets] {
        try {
          const std::vector<std::byte> bytes = read();
          outcome->bundle = opened(bytes);
          // Only now does it take the place of the version that worked.
          if (keep) assets.downloads_.keep(name_, cachedAs_, bytes);
        } catch (const std::exception& error) {
          outcome->error = error.what();
        }
      },
      [self = shared_from_this(), outcome, failed = std::move(failed)] {
        if (outcome->bundle)
          self->finish(std::move(outcome->bundle), "");
        else
          failed(std::move(outcome->error));
      });
}

void BundleRequest::finish(std::shared_ptr<Bundle> bundle, std::string error) {
  bundle_ = std::move(bundle);
  error_ = std::move(error);
  done_ = true;
}

}  // namespace quav
