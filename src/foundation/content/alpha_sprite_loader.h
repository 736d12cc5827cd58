#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/ref.h"
#include "foundation/content/alpha_sprite.h"
#include "foundation/content/object_ref.h"

namespace quav {

class Component;

using AlphaSpriteRef = SpriteRef;

// Brings a view the sprite that a reference names, one at a time. All sprites of one picture come with one
// load, for everybody who waits for any of them.
class AlphaSpriteLoader : public Tracked {
 public:
  using Callback = std::function<void(const AlphaSprite&)>;

  AlphaSpriteLoader() = default;
  AlphaSpriteLoader(const AlphaSpriteLoader&) = delete;
  ~AlphaSpriteLoader() { cancelLoad(); }

  // Calls at once with an empty sprite, to clear what is shown, and again with the one asked for when that
  // has come and the watched component still exists. Forgets what it was loading before.
  void load(const Component* watchObject, const AlphaSpriteRef& reference, Callback callback);
  void cancelLoad();

  // Until the next game reset all sprites of these pictures stay in memory once they are loaded.
  static void AddCachableGuids(const std::vector<std::string>& guids);

 private:
  struct Shared;
  static Shared& shared();
  void loadComplete(const AlphaSprite& sprite);

  Callback callback_;
  std::string waitingFor_;  // the GUID of the last picture that was loaded for it
  int load_ = 0;            // counts loads and their ends, so that none brings its sprite too late
};

}  // namespace quav
