#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "client/local/native_ad.h"
#include "model/json_keys.h"

namespace quav {

enum class BulletinListType : std::int32_t {
  LIST_TYPE_NEWS,
  LIST_TYPE_SOCIAL_LINKS,
};

// One thing on the bulletin board.
struct NewsEntry {
  std::string id;  // also tells in which list it stands
  NativeAd nativeAd;
};

// A list of the bulletin board. Its entries come anew each time the game starts; which of them the player has
// seen or deleted stays on the device.
class BulletinList {
 public:
  explicit BulletinList(BulletinListType type) : type(type) {}
  void jsonKeys(JsonKeys& json);

  // --- its entries, in the order of the news service
  const std::vector<NewsEntry>& entryList() const { return entries; }
  void fill(const std::vector<NativeAd>& ads);
  bool getUnseenNews() const { return unseenNews && !entries.empty(); }
  Event<> Loaded;  // it has been filled

  // --- what the player has done with them
  bool hasNewsBeenViewed(const std::string& id) const;
  bool hasNewsBeenDeleted(const std::string& id) const;
  void addSeenNewsId(const std::string& id);
  void addDeletedNewsId(const std::string& id);
  void userSawNews();  // has looked at the list
  Event<> Changed;     // the device is to keep it

  const BulletinListType type;

 private:
  std::vector<NewsEntry> entries;
  bool unseenNews = false;
  std::vector<std::string> viewedNewsId, deletedNewsId;
  std::int64_t previousTimeStamp = -1;  // only kept
};

}  // namespace quav
