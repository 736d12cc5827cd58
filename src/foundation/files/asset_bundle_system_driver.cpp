#include "foundation/files/asset_bundle_system_driver.h"

#include "engine/assets/assets.h"
#include "engine/assets/bundle_request.h"
#include "engine/engine.h"
#include "foundation/files/vfs.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

void refuse(std::string_view operation) {
  Output::LogWarning(VFS::LOG_TAG, "{} not implemented in Bundle", operation);
}

}  // namespace

AssetBundleSystemDriver::AssetBundleSystemDriver(std::string bundlePath) : root_(std::move(bundlePath)) {
  if (root_.empty()) return;
  constexpr int version = 1;
  request_ = BundleRequest::cached(Engine::current(), root_, version);
  request_->send();
}

std::shared_ptr<Bundle> AssetBundleSystemDriver::bundleOf(std::string_view file) const {
  if (request_) return request_->bundle();
  return Engine::exists() ? Engine::current().assets().bundle(file.substr(0, file.find('/'))) : nullptr;
}

bool AssetBundleSystemDriver::exists(std::string_view file, bool) const {
  const auto bundle = bundleOf(file);
  return bundle && bundle->contains(file);
}

std::shared_ptr<Asset> AssetBundleSystemDriver::openAsset(std::string_view file, const Type& kind) const {
  const auto bundle = bundleOf(file);
  return bundle && bundle->contains(file, kind) ? bundle->load(file, kind) : nullptr;
}

std::optional<std::vector<std::byte>> AssetBundleSystemDriver::read(std::string_view) const {
  refuse("openFile");
  return std::nullopt;
}
void AssetBundleSystemDriver::write(std::string_view file, std::span<const std::byte>) const {
  refuse("openFile");
  throw Error(std::string(file) + " would have to be an asset");
}
void AssetBundleSystemDriver::append(std::string_view file, std::span<const std::byte> bytes) const {
  write(file, bytes);
}
void AssetBundleSystemDriver::deleteFile(std::string_view) const { refuse("deleteFile"); }
void AssetBundleSystemDriver::deleteDirectory(std::string_view, bool) const { refuse("deleteDirectory"); }
std::vector<std::string> AssetBundleSystemDriver::find(std::string_view, std::string_view, bool) const {
  refuse("find");
  return {};
}

}  // namespace quav
