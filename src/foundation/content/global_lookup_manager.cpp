#include "foundation/content/global_lookup_manager.h"

#include "base/log.h"
#include "base/numbers.h"
#include "engine/assets/bundle_request.h"
#include "engine/assets/manifest.h"
#include "foundation/files/vfs.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

constexpr std::string_view cacheFile = "cache:dlcinfo";

// Numbers lie in a file with their lowest byte first, a text behind its length in groups of seven bits.
void appendInt(std::string& bytes, std::int32_t number) {
  for (int shift = 0; shift < 32; shift += 8)
    bytes += static_cast<char>(static_cast<std::uint32_t>(number) >> shift);
}
void appendText(std::string& bytes, std::string_view text) {
  std::size_t length = text.size();
  for (; length >= 128; length >>= 7) bytes += static_cast<char>(length | 128);
  (bytes += static_cast<char>(length)) += text;
}

std::int32_t takeInt(std::string_view& bytes) {
  if (bytes.size() < 4) throw FormatError("the file ends too early");
  std::uint32_t number = 0;
  for (int i = 0; i < 4; ++i) number |= std::uint32_t{static_cast<unsigned char>(bytes[i])} << 8 * i;
  bytes.remove_prefix(4);
  return static_cast<std::int32_t>(number);
}
// None when it is not whole.
std::string takeText(std::string_view bytes) {
  std::size_t length = 0, at = 0;
  for (int shift = 0; at < bytes.size() && shift < 35; shift += 7) {
    const auto byte = static_cast<unsigned char>(bytes[at++]);
    length |= std::size_t{byte & 127u} << shift;
    if (byte < 128) return std::string(length <= bytes.size() - at ? bytes.substr(at, length) : "");
  }
  return "";
}

}  // namespace

// --- state between runs

void GlobalLookupManager::load() {
  try {
    if (const auto file = VFS::ReadFile(cacheFile)) {
      std::string_view bytes(reinterpret_cast<const char*>(file->data()), file->size());
      localVersion = takeInt(bytes);
      serverVersion = takeInt(bytes);
      currentDLCURL_ = takeText(bytes);
    }
  } catch (const std::exception& failure) {
    Output::LogException(DLC, failure);
    localVersion = serverVersion = 0;
  }
  if (localVersion == 0) localVersion = 1;
  if (serverVersion == 0) serverVersion = 1;
}

void GlobalLookupManager::save() const {
  std::string bytes;
  appendInt(bytes, localVersion);
  appendInt(bytes, serverVersion);
  appendText(bytes, currentDLCURL_);
  try {
    VFS::WriteFile(cacheFile, std::as_bytes(std::span(bytes)));
  } catch (const std::exception& failure) {
    Output::LogException(DLC, failure);
  }
}

// --- errors

void GlobalLookupManager::setError(DLCError newError, const std::string& description,
                                   const std::string& debug) {
  error = newError;
  if (error != DLCError::None) OnError(error, description, debug);
}

void GlobalLookupManager::fail(DLCError newError, std::string_view bundleName, const BundleRequest& request) {
  const int number = static_cast<int>(newError) - static_cast<int>(DLCError::RemoteBundle1) + 1;
  Output::LogError(DLC, "DLC Failed to retrieve: {}", request.address());
  Output::LogError(DLC, "{}", request.error());
  Log::error("remotebundle {} error for {}", number, bundleName);
  setError(newError, fmt::format("ERROR_DLC_REMOTEBUNDLE_{}", number), request.error());
}

// --- fetching

std::string GlobalLookupManager::GetURL(bool local) const {
  if (!local) return currentDLCURL_;
  return "jar:file://" + engine().options().content.string() + "!/assets/DLC/";
}

// What is packaged is read afresh: another build of the app may have other content under the same version.
Routine<std::shared_ptr<Bundle>> GlobalLookupManager::bundleRoutine(std::string_view bundleName, bool local,
                                                                    std::int32_t version) {
  std::string address = GetURL(local).append(bundleName);
  Output::Log(DLC, "{}", address);
  const auto request = local ? BundleRequest::uncached(engine(), std::move(address))
                             : BundleRequest::cached(engine(), std::move(address), version);
  request->send();
  co_await until([request] { return request->isDone(); });
  if (!request->error().empty()) fail(DLCError::RemoteBundle2, bundleName, *request);
  co_return request->bundle();
}

bool GlobalLookupManager::isPackaged(const std::string& bundleName) const {
  const bool serverOnly = globalBundleData_ && globalBundleData_->GetProperty(bundleName).serverOnly;
  const Hash128 local = localManifest_ && !serverOnly ? localManifest_->hash(bundleName) : Hash128();
  return local == (serverManifest_ ? serverManifest_->hash(bundleName) : Hash128());
}

std::shared_ptr<BundleRequest> GlobalLookupManager::LoadFromLocalOrCacheOrDownload(
    const std::string& bundleName) const {
  std::string address = GetURL(isPackaged(bundleName)) + bundleName;
  Output::Log(DLC, "BundleURL: {}", address);
  return BundleRequest::cached(engine(), std::move(address),
                               serverManifest_ ? serverManifest_->hash(bundleName) : Hash128());
}

std::string GlobalLookupManager::ConvertToHumanReadable(std::int64_t bytes) {
  const auto size = static_cast<double>(bytes);
  for (const auto& [unit, name] : {std::pair(0x1p30, "gb"), {0x1p20, "mb"}, {0x1p10, "kb"}}) {
    if (size >= unit) return fmt::format("{:.1f}{}", roundHalfEven(size / unit, 1), name);
  }
  return fmt::format("{} bytes", bytes);
}

void GlobalLookupManager::OnDestroyed() {
  SingletonBehaviour::OnDestroyed();
  ClearBundles(true, true);
}

}  // namespace quav
