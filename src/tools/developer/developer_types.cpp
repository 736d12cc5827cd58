#include "tools/developer/developer_types.h"

#include <limits>

#include "engine/input/script_line.h"
#include "engine/play/play.h"
#include "engine/scene/component_types.h"
#include "tools/developer/cheats.h"
#include "tools/developer/developer_view.h"
#include "tools/developer/device_trials.h"
#include "tools/developer/graphic_toggle.h"
#include "tools/developer/input_regex_validation.h"
#include "tools/developer/test_game.h"
#include "tools/developer/touch_areas.h"

namespace quav {
namespace {

// give "Mango" 5
std::function<void()> readGift(ScriptLine& line) {
  const auto name = line.acceptQuoted();
  if (!name) throw FormatError("what is given stands in quotes");
  const bool isOne = line.peek().empty();
  const std::int32_t count = isOne ? 1 : line.integer("how many", std::numeric_limits<std::int32_t>::max());
  return [name = *name, count] { give(findThing(name), count); };
}

}  // namespace

void registerDeveloperTypes(ComponentTypes& types) {
  types.add<DeveloperView>();
  types.add<GraphicToggle>();
  types.add<InputRegexValidation>();
  types.add<QualityControl>();
  types.add<TestGame>();
  types.add<TouchAreas>();
  types.add<VykNativeTest>();
  Play::teach("give", readGift);
}

}  // namespace quav
