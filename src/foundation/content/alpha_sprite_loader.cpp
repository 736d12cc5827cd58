#include "foundation/content/alpha_sprite_loader.h"

#include <algorithm>
#include <map>
#include <set>

#include "foundation/content/obj_load_request.h"

namespace quav {

// By picture: who waits for one of its sprites, and the sprites that stay.
struct AlphaSpriteLoader::Shared : IResettable {
  struct Waiting {
    Ref<AlphaSpriteLoader> loader;
    int load;  // which of the loader's
    Liveness watched;
    std::string spriteName;
  };
  std::map<std::string, std::vector<Waiting>, std::less<>> waiting;
  std::set<std::string, std::less<>> cachable;
  std::map<std::string, std::map<std::string, AlphaSprite>, std::less<>> cached;
  bool isRegistered = false;

  // The reset has also ended all loads, so nobody may go on waiting for them.
  void OnReset() override {
    waiting.clear();
    cachable.clear();
    cached.clear();
    isRegistered = false;
  }

  const AlphaSprite* findCached(const std::string& picture, const std::string& name) const {
    const auto sprites = cached.find(picture);
    if (sprites == cached.end()) return nullptr;
    const auto sprite = sprites->second.find(name);
    const bool isThere = sprite != sprites->second.end() && !sprite->second.sprite->isReleased();
    return isThere ? &sprite->second : nullptr;
  }
  void finishLoad(const std::string& picture, const std::shared_ptr<Sprite>& loaded,
                  const std::vector<std::shared_ptr<Sprite>>& siblings);
};

AlphaSpriteLoader::Shared& AlphaSpriteLoader::shared() {
  static auto& instance = *new PerEngine<Shared>;
  Shared& shared = *instance;
  if (!shared.isRegistered) ResetHelper::Register(shared);
  shared.isRegistered = true;
  return shared;
}

void AlphaSpriteLoader::AddCachableGuids(const std::vector<std::string>& guids) {
  shared().cachable.insert(guids.begin(), guids.end());
}

void AlphaSpriteLoader::load(const Component* watchObject, const AlphaSpriteRef& reference,
                             Callback callback) {
  cancelLoad();
  callback_ = std::move(callback);
  loadComplete({});
  if (reference.isNull()) return loadComplete({});

  const auto [picture, name] = reference.splitGuid();
  Shared& all = shared();
  if (const AlphaSprite* cached = all.findCached(picture, name)) return loadComplete(AlphaSprite(*cached));
  const bool isUnderWay = all.waiting.contains(picture);
  all.waiting[picture].push_back({this, load_, watchObject ? watchObject->liveness() : Liveness(), name});
  waitingFor_ = picture;
  if (isUnderWay) return;
  const auto request = GlobalLookupManager::Instance()->LoadObjectAsync(reference);
  // The request outlives this call, and its own callback.
  request->ManagedWait(nullptr,
                       [picture = picture, request = request.get()](const auto&, const auto& sprite) {
                         shared().finishLoad(picture, sprite, request->Siblings);
                       });
}

void AlphaSpriteLoader::cancelLoad() {
  ++load_;
  if (waitingFor_.empty()) return;
  auto& waiting = shared().waiting;
  const auto picture = waiting.find(std::exchange(waitingFor_, ""));
  if (picture == waiting.end()) return;
  std::erase_if(picture->second, [this](const Shared::Waiting& each) { return each.loader.get() == this; });
  if (picture->second.empty()) waiting.erase(picture);
}

// The callback may start another load, and so replace itself.
void AlphaSpriteLoader::loadComplete(const AlphaSprite& sprite) {
  if (const Callback callback = callback_) callback(sprite);
}

void AlphaSpriteLoader::Shared::finishLoad(const std::string& picture, const std::shared_ptr<Sprite>& loaded,
                                           const std::vector<std::shared_ptr<Sprite>>& siblings) {
  // All sprites cut from one picture share its transparency.
  const auto alpha = TextureExtensions::getAlpha(loaded);
  if (cachable.contains(picture) && !siblings.empty()) {
    auto& sprites = cached[picture];
    for (const auto& sibling : siblings) sprites[sibling->name()] = {sibling, alpha};
  }
  // Those who are called may ask for another sprite of the same picture, which is another load.
  const auto entry = waiting.extract(picture);
  if (entry.empty()) return;
  for (const Waiting& each : entry.mapped()) {
    const bool isWatching = !each.watched.isSet() || each.watched.alive();
    if (!isWatching || !each.loader || each.loader->load_ != each.load) continue;
    const auto sprite =
        std::ranges::find(siblings, each.spriteName, [](const auto& one) -> auto& { return one->name(); });
    if (sprite != siblings.end()) each.loader->loadComplete({*sprite, alpha});
  }
}

}  // namespace quav
