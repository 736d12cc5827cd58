#include "model/catalogue/entities/monster_data_island.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "foundation/content/global_lookup_manager.h"

namespace quav {
namespace {

void add(const std::string& bundle) {
  const std::int32_t count = ++MonsterDataIslandRef::Counter[bundle];
  Log::routineWarning("+++++++ {} AddCount After : {} +++++++", bundle, count);
}

// Whether it was counted.
bool remove(const std::string& bundle) {
  const auto count = MonsterDataIslandRef::Counter.find(bundle);
  if (count == MonsterDataIslandRef::Counter.end()) return false;
  if (--count->second > 0) {
    Log::routineWarning("-------- {} RemoveCount After : {} --------", bundle, count->second);
    return true;
  }
  Log::routineWarning("******** Unload Bundle {} ***********", bundle);
  MonsterDataIslandRef::Counter.erase(count);
  // Others may still show its pictures.
  GlobalLookupManager::Instance()->UnloadBundle(bundle, false);
  return true;
}

}  // namespace

std::string MonsterDataIslandRef::SharedBundleName(std::string_view bundleName) {
  const auto variant = bundleName.find("_chromatic");
  return variant == bundleName.npos ? "" : std::string(bundleName.substr(0, variant)) + ".bundle";
}

void MonsterDataIslandRef::AddCount(const ObjectRef<MonsterDataIsland>& reference) {
  if (!GlobalLookupManager::Exists()) return;
  const std::string bundle = GlobalLookupManager::Instance()->getBundleName(reference);
  add(bundle);
  if (const std::string shared = SharedBundleName(bundle); !shared.empty()) add(shared);
}

void MonsterDataIslandRef::RemoveCount(const ObjectRef<MonsterDataIsland>& reference) {
  if (!GlobalLookupManager::Exists()) return;
  const std::string bundle = GlobalLookupManager::Instance()->getBundleName(reference);
  if (!remove(bundle)) return;
  if (const std::string shared = SharedBundleName(bundle); !shared.empty()) remove(shared);
}

void MonsterDataIslandRefList::Add(const ObjectRef<MonsterDataIsland>& reference) {
  MonsterDataIslandRef::AddCount(reference);
  if (!contains(list, reference)) list.push_back(reference);
}

void MonsterDataIslandRefList::Unload() {
  for (const auto& reference : list) MonsterDataIslandRef::RemoveCount(reference);
  list.clear();
}

}  // namespace quav
