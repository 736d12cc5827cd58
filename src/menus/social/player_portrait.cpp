#include "menus/social/player_portrait.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "engine/graphics/texture.h"
#include "engine/ui/texture_widget.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/game_static_state.h"

namespace quav {

void PlayerPortrait::OnCreated() { anybody_ = icon().texture(); }

TextureWidget& PlayerPortrait::icon() const { return object().require<TextureWidget>(); }

void PlayerPortrait::SetImage(const std::string& image) {
  constexpr std::string_view ofCatalogue = "db:";
  if (!image.starts_with(ofCatalogue)) return;
  if (const auto id = readNumber<std::int32_t>(image.substr(ofCatalogue.size()), NumberStyle::integer)) {
    SetPortrait(*id);
  }
}

void PlayerPortrait::SetImage(std::shared_ptr<Texture> picture) {
  loading_.cancelRequest();
  if (!picture) return;
  icon().setTexture(std::move(picture));
  PortraitLoaded(*this);
}

void PlayerPortrait::SetPortrait(std::int32_t id) {
  const PortraitStatic* portrait = GameServerState::Instance().getStaticData()->portrait(id);
  if (!portrait) return;
  loading_.startRequest(this, portrait->Image,
                        [this](const auto&, const auto& picture) { SetImage(picture); });
}

void PlayerPortrait::ShowPlayer(const std::string& image) {
  if (std::exchange(player_, image) == image) return;
  loading_.cancelRequest();
  icon().setTexture(anybody_);
  SetImage(image);
}

Color PlayerPortrait::color() const { return icon().color(); }
void PlayerPortrait::setColor(Color color) { icon().setColor(color); }

}  // namespace quav
