#include "engine/text/text_types.h"

#include "engine/scene/component_types.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/text/typewriter.h"

namespace quav {

void registerTextTypes(ComponentTypes& types) {
  types.add<Label>();
  types.add<TextInput>();
  types.add<Typewriter>();
}

}  // namespace quav
