#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "foundation/content/obj_load_request.h"

namespace quav {

class Texture;
class TextureWidget;

// The picture by which others know a player: `ui/player_portrait`, wherever a player is shown. It begins with
// the one that everybody has.
class PlayerPortrait final : public Component {
 public:
  static void describe(TypeBuilder<PlayerPortrait>& type) { type.base<Component>(); }

  // As a profile names it: "db:" and the id of a portrait. Whatever names none changes nothing.
  void SetImage(const std::string& image);
  void SetImage(std::shared_ptr<Texture> picture);
  void SetPortrait(std::int32_t id);
  // The same for a row that has shown somebody else before.
  void ShowPlayer(const std::string& image);

  Event<PlayerPortrait&> PortraitLoaded;  // whenever a picture has come

  Color color() const;
  void setColor(Color color);

  void OnCreated() override;

 private:
  TextureWidget& icon() const;

  std::shared_ptr<Texture> anybody_;
  std::string player_;  // whose row it is, by their image
  ObjLoadRequestManager<Texture> loading_;
};

}  // namespace quav
