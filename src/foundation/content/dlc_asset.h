#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/assets/asset.h"

namespace quav {

// An asset that can also be named by a number, made of its GUID.
class DLCAsset : public Asset {
 public:
  struct AssetId {
    std::int64_t __id;

    AssetId(std::int64_t id = 0) : __id(id) {}
    explicit AssetId(std::string_view guid);  // 0 for an empty one
    operator std::int64_t() const { return __id; }
    bool IsNull() const { return __id == 0; }
  };

  explicit DLCAsset(AssetId id = {}) : __asset_id(id) {}
  AssetId Id() const { return __asset_id; }

 private:
  AssetId __asset_id;
};

struct DLCStringExtensions {
  // Over the UTF-16 units of the text. Stored numbers depend on it.
  static std::int64_t Hash64(std::string_view text);
};

// Names such an asset by its number and finds it when it is first needed. Each kind says where.
template <class T>
class DLCAssetRef {
 public:
  DLCAssetRef() = default;
  explicit DLCAssetRef(DLCAsset::AssetId id) : assetId(id) {}
  explicit DLCAssetRef(std::shared_ptr<T> object) { setObject(std::move(object)); }
  virtual ~DLCAssetRef() = default;

  DLCAsset::AssetId AssetID() const { return assetId; }
  void setAssetID(DLCAsset::AssetId id) {
    if (id != assetId) obj.reset();
    assetId = id;
  }
  const std::shared_ptr<T>& Object() const {
    if (!assetId.IsNull() && !obj) obj = getRunTimeData(assetId);
    return obj;
  }
  void setObject(std::shared_ptr<T> object) {
    obj = std::move(object);
    assetId = obj ? obj->Id() : DLCAsset::AssetId();
  }
  bool IsNull() const { return !Object(); }
  friend bool operator==(const DLCAssetRef& a, const DLCAssetRef& b) { return a.assetId == b.assetId; }

 protected:
  virtual std::shared_ptr<T> getRunTimeData(DLCAsset::AssetId id) const = 0;

 private:
  DLCAsset::AssetId assetId;
  mutable std::shared_ptr<T> obj;
};

}  // namespace quav
