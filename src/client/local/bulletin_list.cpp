#include "client/local/bulletin_list.h"

#include "base/containers.h"

namespace quav {
namespace {

void addMissing(std::vector<std::string>& ids, const std::vector<std::string>& added) {
  for (const std::string& id : added) {
    if (!contains(ids, id)) ids.push_back(id);
  }
}

}  // namespace

void BulletinList::jsonKeys(JsonKeys& json) {
  const std::string prefix = type == BulletinListType::LIST_TYPE_SOCIAL_LINKS ? "social_" : "";
  std::vector<std::string> viewed = viewedNewsId, deleted = deletedNewsId;
  json.key((prefix + "viewed_keys").c_str(), viewed, {});
  json.key((prefix + "deleted_keys").c_str(), deleted, {});
  json.key((prefix + "last_timestamp").c_str(), previousTimeStamp);
  if (!json.reading()) return;
  viewedNewsId.clear();
  addMissing(viewedNewsId, viewed);
  addMissing(deletedNewsId, deleted);
}

void BulletinList::fill(const std::vector<NativeAd>& ads) {
  entries.clear();
  unseenNews = false;
  for (const NativeAd& ad : ads) {
    std::string id = fmt::format("NativeAd_{}", ad.id);
    if (type != BulletinListType::LIST_TYPE_NEWS) id += fmt::format("_{}", static_cast<std::int32_t>(type));
    unseenNews |= !contains(viewedNewsId, id);
    entries.push_back({std::move(id), ad});
  }
  Loaded();
}

bool BulletinList::hasNewsBeenViewed(const std::string& id) const { return contains(viewedNewsId, id); }
bool BulletinList::hasNewsBeenDeleted(const std::string& id) const { return contains(deletedNewsId, id); }

void BulletinList::addSeenNewsId(const std::string& id) {
  if (contains(viewedNewsId, id)) return;
  viewedNewsId.push_back(id);
  Changed();
}

void BulletinList::addDeletedNewsId(const std::string& id) {
  if (contains(deletedNewsId, id)) return;
  deletedNewsId.push_back(id);
  std::erase(viewedNewsId, id);
  Changed();
}

void BulletinList::userSawNews() {
  unseenNews = false;
  Changed();
}

}  // namespace quav
