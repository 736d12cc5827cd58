#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/assets/asset.h"
#include "foundation/content/object_ref.h"

namespace quav {

class AnimData2D;
struct MidiAnimTrackConfig;
struct MidiNoteTrackConfig;

// How a monster moves and sings on one island. It is large, so that it stays in a bundle of its own until
// somebody needs it.
class MonsterDataIsland : public Asset {
 public:
  bool HasSeasonalCostume() const { return SeasonalDefaultAnimation != nullptr; }
  const std::shared_ptr<AnimData2D>& GetDefaultAnimation(bool isSeasonal) const {
    return isSeasonal && SeasonalDefaultAnimation ? SeasonalDefaultAnimation : DefaultAnimation;
  }
  const std::shared_ptr<AnimData2D>& GetSleepAnimation(bool isSeasonal) const {
    return isSeasonal && SeasonalSleepAnimation ? SeasonalSleepAnimation : SleepAnimation;
  }

  std::shared_ptr<AnimData2D> DefaultAnimation, SleepAnimation;
  std::shared_ptr<MidiNoteTrackConfig> NoteConfig;
  std::shared_ptr<MidiAnimTrackConfig> AnimConfig;
  std::shared_ptr<AnimData2D> SeasonalDefaultAnimation, SeasonalSleepAnimation;
  std::shared_ptr<MidiAnimTrackConfig> SeasonalAnimConfig;
};

// Names one, and counts by bundle who uses it: the last one to let go releases the bundle.
struct MonsterDataIslandRef : ObjectRef<MonsterDataIsland> {
  using ObjectRef::ObjectRef;

  static void AddCount(const ObjectRef<MonsterDataIsland>& reference);
  static void RemoveCount(const ObjectRef<MonsterDataIsland>& reference);
  // A coloured variant also uses the bundle of its original; empty when there is none.
  static std::string SharedBundleName(std::string_view bundleName);

  static inline std::unordered_map<std::string, std::int32_t> Counter;
};

// What one view or menu uses. A reference that is added twice counts twice, but is released once.
class MonsterDataIslandRefList {
 public:
  void Add(const ObjectRef<MonsterDataIsland>& reference);
  void Unload();

 private:
  std::vector<ObjectRef<MonsterDataIsland>> list;
};

}  // namespace quav
