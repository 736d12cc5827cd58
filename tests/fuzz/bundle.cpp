#include "engine/assets/bundle.h"

#include "base/log.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/engine_kinds.h"
#include "engine/scene/component_types.h"

namespace {

using namespace quav;

struct NoOthers : ContentContext {
  std::shared_ptr<Asset> asset(const std::string& path, const Type&) override { throw NotFoundError(path); }
};

void loadAll(std::vector<std::byte> bytes) {
  static const ComponentTypes components;
  static const AssetKinds kinds = [] {
    AssetKinds kinds;
    registerEngineKinds(kinds, components);
    return kinds;
  }();
  NoOthers others;
  try {
    Bundle bundle(std::move(bytes), kinds, others);
    for (const std::string& path : bundle.paths()) bundle.loadAll<Asset>(path);
  } catch (const Error&) {
  }
}

}  // namespace

// The input is a bundle, and the index of another one.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  Log::setPrinted(false);
  const std::span bytes(reinterpret_cast<const std::byte*>(data), size);
  loadAll({bytes.begin(), bytes.end()});
  loadAll(BundleWriter::pack({{"index.json", {bytes.begin(), bytes.end()}}, {"a", {}}}));
  return 0;
}
