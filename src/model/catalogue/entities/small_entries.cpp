#include "model/catalogue/achievement_static.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/entities/seasonal_cheer_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/font_properties.h"

namespace quav {

void PortraitStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("required_entity", RequiredEntity, {});
  if (json.reading()) inventoryVisible = storeVisible = false;
}

void PortraitStatic::describe(TypeBuilder<PortraitStatic>& type) {
  type.base<EntityStatic>();
  type.fields<&PortraitStatic::Image>();
}

void SeasonalCheerStatic::describe(TypeBuilder<SeasonalCheerStatic>& type) {
  type.base<EntityStatic>();
  type.fields<&SeasonalCheerStatic::SeasonalGeneIcon>();
}

void HiddenObjectStatic::describe(TypeBuilder<HiddenObjectStatic>& type) {
  type.base<EntityStatic>();
  type.fields<&HiddenObjectStatic::Animation, &HiddenObjectStatic::TemplateInstance>();
}

void ChromaticFragmentStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("color", fragmentColor, ChromaticColor::Original);
}

void TokenStatic::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("max_count", maxCount);
  json.key("duration", duration);
  json.key("timeStamp", timeStamp, 0);
}

void FontProperties::describe(TypeBuilder<FontProperties>& type) {
  type.fields<&FontProperties::useCustom, &FontProperties::colorType, &FontProperties::solidColor,
              &FontProperties::gradientColorTop, &FontProperties::gradientColorBot, &FontProperties::outline,
              &FontProperties::outlineColor>();
}

void AchievementStatic::describe(TypeBuilder<AchievementStatic>& type) {
  type.fields<&AchievementStatic::platforms, &AchievementStatic::id>();
}

}  // namespace quav
