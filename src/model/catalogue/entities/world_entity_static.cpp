#include "model/catalogue/entities/world_entity_static.h"

#include "engine/audio/audio_clip.h"

namespace quav {

void WorldEntityStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("size_x", width);
  json.key("size_y", height);
  json.key("build_time", buildTime);
}

void WorldEntityStatic::describe(TypeBuilder<WorldEntityStatic>& type) {
  type.base<EntityStatic>();
  type.fields<&WorldEntityStatic::SoundOnTap, &WorldEntityStatic::SoundOnPlace>();
}

}  // namespace quav
