#include "tools/developer/developer_types.h"

#include "engine/scene/component_types.h"
#include "tools/developer/developer_view.h"
#include "tools/developer/input_regex_validation.h"
#include "tools/developer/test_game.h"

namespace quav {

void registerDeveloperTypes(ComponentTypes& types) {
  types.add<DeveloperView>();
  types.add<InputRegexValidation>();
  types.add<TestGame>();
}

}  // namespace quav
