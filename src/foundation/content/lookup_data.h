#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "base/type.h"

namespace quav {

// The bundle that says where everything is. The content builder writes it, GlobalLookupManager reads it.
constexpr std::string_view masterBundle = "Master";
constexpr std::string_view lookupDataPath = "Assets/GlobalLookupData.asset";
constexpr std::string_view bundleDataPath = "Assets/GlobalBundleData.asset";

struct BundleInfo {
  std::string bundleName;  // of its file
  bool preload = false;    // among the first to be fetched

  static void describe(TypeBuilder<BundleInfo>& type) {
    type.fields<&BundleInfo::bundleName, &BundleInfo::preload>();
  }
};

// Which bundle holds each asset.
struct GlobalLookupData {
  struct GUID {
    std::string key;   // the GUID itself
    std::string path;  // in the bundle
    std::int32_t bundleIndex = 0;

    static void describe(TypeBuilder<GUID>& type) {
      type.fields<&GUID::key, &GUID::path, &GUID::bundleIndex>();
    }
  };

  std::uint32_t version = 0;  // of the whole content
  std::vector<BundleInfo> bundleInfo;
  OrderedMap<std::string, GUID> GUIDS;

  const GUID* GetPath(std::string_view guid) const { return GUIDS.find(guid); }

  static void describe(TypeBuilder<GlobalLookupData>& type) {
    type.fields<&GlobalLookupData::version, &GlobalLookupData::bundleInfo, &GlobalLookupData::GUIDS>();
  }
};

// What is special about some bundles.
struct GlobalBundleData {
  struct BundleProperty {
    bool serverOnly = false;  // never taken from the app's package
    bool required = true;     // the game cannot do without it

    static void describe(TypeBuilder<BundleProperty>& type) {
      type.fields<&BundleProperty::serverOnly, &BundleProperty::required>();
    }
  };

  OrderedMap<std::string, BundleProperty> bundleProperties;

  // Those of a bundle without an entry are the usual ones.
  BundleProperty GetProperty(std::string_view bundle) const {
    const BundleProperty* found = bundleProperties.find(bundle);
    return found ? *found : BundleProperty();
  }

  static void describe(TypeBuilder<GlobalBundleData>& type) {
    type.fields<&GlobalBundleData::bundleProperties>();
  }
};

}  // namespace quav
